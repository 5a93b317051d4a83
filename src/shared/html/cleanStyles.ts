import { loadsFiles } from './cleanAddress';

/** What would let a note cover the app around it. */
const refusedProperties = ['position', 'z-index'];

/** The declarations of a `style` attribute that may stay. */
export function cleanDeclarations(css: string): string {
  const { style } = document.createElement('i');
  style.cssText = css;
  const refused = refusedProperties.filter((property) => style.getPropertyValue(property) !== '');
  if (refused.length === 0) return loadsFiles(css) ? '' : css;
  for (const property of refused) style.removeProperty(property);
  return loadsFiles(style.cssText) ? '' : style.cssText;
}

/** The rules of a drawing's style sheet that reach nothing but the drawing with this id. */
export function cleanDrawingStyles(css: string, id: string): string {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(css);
  return Array.from(sheet.cssRules, (rule) => cleanRule(rule, `#${CSS.escape(id)}`)).join('');
}

function cleanRule(rule: CSSRule, drawing: string): string {
  if (!(rule instanceof CSSStyleRule)) return '';
  const selectors = splitSelectors(rule.selectorText).map((selector) => selector.replace(/^svg(?=#)/, ''));
  const isInside = selectors.every((selector) => staysInside(selector, drawing));
  const declarations = isInside ? cleanDeclarations(rule.style.cssText) : '';
  // An element of the app may have the same id, but is no drawing.
  return declarations && `${selectors.map((selector) => `svg${selector}`).join(', ')} { ${declarations} }\n`;
}

/** It begins at the drawing, and doesn't step from there to what stands beside it. */
function staysInside(selector: string, drawing: string): boolean {
  const beginsThere = selector.startsWith(drawing) && /^(?:$|[\s.:>[])/.test(selector.slice(drawing.length));
  return beginsThere && !/^[^\s>~+]*\s*[~+]/.test(outline(selector));
}

function splitSelectors(list: string): string[] {
  return Array.from(outline(list).matchAll(/[^,]+/g), ({ 0: found, index }) =>
    list.slice(index, index + found.length).trimStart(),
  );
}

/** A selector as the browser writes it, with "_" for escapes, strings and all in brackets: commas and combinators are left. */
function outline(selector: string): string {
  let depth = 0;
  return selector.replace(/\\[\da-f]{1,6} ?|\\.|"(?:\\.|[^"\\])*"|./gis, (token) => {
    if (token === '(' || token === '[') depth += 1;
    const isHidden = depth > 0 || token.length > 1;
    if (token === ')' || token === ']') depth -= 1;
    return isHidden ? '_'.repeat(token.length) : token;
  });
}
