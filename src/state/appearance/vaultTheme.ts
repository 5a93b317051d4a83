import { computed, effect } from '@preact/signals';
import { fileUrl } from '../../bridge/fileUrl';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { newElement } from '../../shared/html/newElement';
import { preferences } from '../settings/preferences';

const themeFolder = 'design/themes';
const linkId = 'orvu-vault-theme';

/** Lays a style sheet of the vault over the page's own, loading it afresh. Null takes it away. */
function applyVaultTheme(name: string | null): void {
  const present = document.getElementById(linkId);
  if (name === null) {
    present?.remove();
    return;
  }
  const link = present instanceof HTMLLinkElement ? present : addLink();
  const file = name.endsWith('.css') ? name : `${name}.css`;
  link.href = `${fileUrl(`${themeFolder}/${file}`)}?v=${Date.now()}`;
}

/** Called once by the start-up list: follows the setting and the theme files. */
export function startVaultTheme(): void {
  const theme = computed(() => preferences.value.themeCss);
  effect(() => applyVaultTheme(theme.value));
  onVaultChanges((events) => {
    if (events.some((event) => event.path.startsWith(`${themeFolder}/`))) applyVaultTheme(theme.peek());
  });
}

function addLink(): HTMLLinkElement {
  return document.head.appendChild(newElement('link', { id: linkId, rel: 'stylesheet' }));
}
