import type { Plugin } from 'vite';

/** Brackets with what they hold, three deep. */
const brackets = String.raw`\((?:[^()]|\((?:[^()]|\([^()]*\))*\))*\)`;
const listItem = new RegExp(String.raw`(?:[^,("]|"[^"]*"|${brackets})+`, 'g');
/** What holds an `:is()` that isn't spread comes first, and so is passed over. */
const isOrOther = new RegExp(`"[^"]*"|(?<=^|[ >+~]):is(?<list>${brackets})|${brackets}`, 'g');
const rulePrelude = /(?<=^|[{}])[^{}@]*:is\([^{}]*(?=\{)/g;

/** Forms of alternatives. Two of one form have the same specificity. */
const forms = [/^[a-z][\w-]*$/, /^\.[\w-]+$/, /^\.[\w-]+:not\(\.[\w-]+(>\*)?\)$/];

function spreadSelector(selector: string): string[] {
  for (const { 0: found, index, groups } of selector.matchAll(isOrOther)) {
    const alternatives = groups?.list?.slice(1, -1).match(listItem);
    if (!alternatives || !forms.some((form) => alternatives.every((each) => form.test(each)))) continue;
    const [before, after] = [selector.slice(0, index), selector.slice(index + found.length)];
    return alternatives.flatMap((each) => spreadSelector(before + each + after));
  }
  return [selector];
}

/** Writes `:is(.a,.b) p` in a minified sheet as `.a p,.b p`, wherever that means the same. */
export function spreadSelectorsIn(css: string): string {
  return css.replace(rulePrelude, (list) => (list.match(listItem) ?? []).flatMap(spreadSelector).join(','));
}

/**
 * Chromium 156 finds the rules for an element by its classes and tag, and rules out others by those of its ancestors,
 * but doesn't look into an `:is()` for them: such a rule is tried on every element of the page. Nested rules are built
 * into that form too. This can go once the bench's long lists and large board are as fast without it.
 */
export function spreadSelectors(): Plugin {
  return {
    name: 'spread-selectors',
    enforce: 'post',
    generateBundle(_, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type === 'asset' && file.fileName.endsWith('.css') && typeof file.source === 'string') {
          file.source = spreadSelectorsIn(file.source);
        }
      }
    },
  };
}
