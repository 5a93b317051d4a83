import { parseJsonObject } from '../../src/shared/parseJson';
import { callHost, hostSession } from './hostRoute';

export type Theme = 'system' | 'light' | 'dark';

/** Under this name the theme outlives a reload: `index.html` needs it before there is a page to ask. */
const rememberedTheme = 'orvu-app-theme';

/** What the page's settings have put on its root element, and into its head. */
const rootAttributes = ['data-theme', 'data-motion'];
const headElements = '#orvu-prefs, #orvu-vault-theme';

export function currentTheme(): Theme {
  const { theme } = document.documentElement.dataset;
  return theme === 'light' || theme === 'dark' ? theme : 'system';
}

/** Lets the app look like the page in its frame, whose settings decide. */
export function followAppearance(page: Document): void {
  const root = document.documentElement;
  let copied = '';
  const follow = () => {
    for (const name of rootAttributes) {
      const value = page.documentElement.getAttribute(name);
      if (value === null) root.removeAttribute(name);
      else root.setAttribute(name, value);
    }
    localStorage.setItem(rememberedTheme, currentTheme());
    const elements = [...page.head.querySelectorAll(headElements)];
    const markup = elements.map(({ outerHTML }) => outerHTML).join('');
    if (markup !== copied) {
      copied = markup;
      for (const old of document.head.querySelectorAll(headElements)) old.remove();
      document.head.append(...elements.map((element) => document.importNode(element, true)));
    }
  };
  follow();
  const observer = new MutationObserver(follow);
  observer.observe(page.documentElement, { attributeFilter: rootAttributes });
  observer.observe(page.head, { childList: true, subtree: true, attributes: true, characterData: true });
}

/** Changes the person's own setting. The page hears of it like of any change from outside. */
export async function chooseTheme(choice: Theme): Promise<void> {
  const { userId } = await hostSession();
  const userFile = `.orvu/users/${userId}/preferences.json`;
  // As long as there is no such file, personal settings in that of the vault count.
  const source = (await callHost('exists', userFile)) ? userFile : '.orvu/preferences.json';
  const text = (await callHost('exists', source)) ? await callHost('readText', source) : '{}';
  const settings = parseJsonObject(text);
  // Half-written settings may still be mended by hand.
  if (!settings && source === userFile) await callHost('conflictSidecar', userFile, text, '', 'external');
  await callHost('write', userFile, `${JSON.stringify({ ...settings, theme: choice }, null, 2)}\n`);
}
