import { resourceLocations } from '../../bridge/vaultSettings';
import { cleanMailHtml } from '../../shared/html/cleanMailHtml';

/**
 * Mails are designed for white paper, whatever the theme. The paper is the card around the frame, so that the colour of a
 * mail's own root or body fills it. A mail that pins itself to the window's height would hide its end. And a few blurred elements
 * would hold up the whole page: as the first layer, that rule counts more than all of the mail's.
 */
const frameStyles = `
@layer { *, ::before, ::after { filter: none !important; backdrop-filter: none !important; } }
html, body { margin: 0; color: #1f2328; font: 14px/1.5 system-ui, sans-serif; overflow-wrap: break-word; }
html { padding: 16px; }
html:root, html:root > body { height: auto !important; min-height: 0 !important; max-height: none !important; overflow: visible !important; }
html:root, html:root * { color-scheme: light !important; }
img { max-width: 100%; height: auto; }
details.orvu-mail-quote > summary { cursor: pointer; color: #57606a; list-style: none; }`;

/** Where the host serves the pictures that are part of a mail. */
export function mailAssetOrigin(): string {
  return /^[a-z][a-z\d+.-]*:\/\/[\w.:[\]-]*/i.exec(resourceLocations().fileOrigin)?.[0] ?? '';
}

/**
 * The document of a mail frame. It trusts no host to have cleaned the HTML: its policy lets nothing load but local
 * pictures, and a link that is pressed before we listen asks for a new window, which the sandbox refuses.
 */
export function mailFrameDocument(html: string): string {
  // A host may serve them from the page's own origin, where nothing else is for strangers.
  const pictures = `data: blob: ${mailAssetOrigin()} ${location.origin}/__mail/`;
  const policy = `default-src 'none'; style-src 'unsafe-inline'; img-src ${pictures}; form-action 'none'`;
  return `<!doctype html><html><head><meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${policy}">
<meta http-equiv="x-dns-prefetch-control" content="off">
<base target="_blank"><style>${frameStyles}</style></head><body>${cleanMailHtml(html)}</body></html>`;
}
