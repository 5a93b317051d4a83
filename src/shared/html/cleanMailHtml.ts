import DOMPurify from 'dompurify';

let purifier: typeof DOMPurify | undefined;

function createPurifier(): typeof DOMPurify {
  const created = DOMPurify(window);
  created.addHook('beforeSanitizeElements', (node) => {
    if (node instanceof HTMLStyleElement) readyStyleSheet(node);
  });
  created.addHook('afterSanitizeAttributes', dropFilters);
  return created;
}

/** Lets rules for a light window count always, and those for a dark one never. */
function onLightPaper(media: string): string {
  return media
    .replace(/prefers-color-scheme\s*:\s*light/gi, 'min-width: 0')
    .replace(/prefers-color-scheme\s*:\s*dark/gi, 'max-width: 0');
}

/**
 * Word puts its style sheets into an HTML comment, for which DOMPurify would drop them. And a mail is always shown on
 * white: rules for a dark window would make its text white, too.
 */
function readyStyleSheet(style: HTMLStyleElement): void {
  style.textContent = onLightPaper(style.textContent.replace(/<!--|-->/g, ''));
  if (style.media) style.media = onLightPaper(style.media);
}

/**
 * Cleans the HTML of a mail for a sandboxed frame of its own, never for the page: unlike `cleanHtml` it leaves style
 * sheets and the old attributes that mails are laid out with. What could run, redirect, embed or open a connection goes;
 * the addresses of pictures and fonts stay, and are refused by the frame's policy.
 */
export function cleanMailHtml(html: string): string {
  purifier ??= createPurifier();
  return purifier.sanitize(html, {
    USE_PROFILES: { html: true, svg: true },
    FORBID_TAGS: ['area', 'audio', 'dialog', 'form', 'map', 'source', 'template', 'track', 'video'],
    // A style sheet at the very beginning would be parsed into the head, and lost.
    FORCE_BODY: true,
    // A native host serves inline pictures under a scheme of its own.
    ALLOW_UNKNOWN_PROTOCOLS: true,
  });
}

/** An element's own style counts more than any sheet, such as the frame's, which refuses filters. */
function dropFilters(element: Element): void {
  if (!(element instanceof HTMLElement || element instanceof SVGElement)) return;
  for (const property of ['filter', 'backdrop-filter']) {
    if (element.style.getPropertyPriority(property)) element.style.removeProperty(property);
  }
}
