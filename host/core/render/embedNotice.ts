import { escapeHtml } from '../escapeHtml';

/** What stands in place of an embed that can't be shown. */
export function embedNotice(element: 'div' | 'span', message: string, target: string): string {
  const kind = message === 'unresolved embed' ? 'unresolved' : 'missing';
  const name = escapeHtml(target);
  return (
    `<${element} class="orvu-embed orvu-embed-${kind}" data-target="${name}">` +
    `<span class="orvu-embed-notice">${escapeHtml(message)}: ${name}</span></${element}>`
  );
}
