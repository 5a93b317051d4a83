import DOMPurify from 'dompurify';

let purifier: typeof DOMPurify | undefined;

/**
 * Cleans the HTML of a mail for a sandboxed frame of its own, never for the page: unlike `cleanHtml` it leaves style
 * sheets and the old attributes that mails are laid out with. What could run, redirect, embed or open a connection goes;
 * the addresses of pictures and fonts stay, and are refused by the frame's policy.
 */
export function cleanMailHtml(html: string): string {
  purifier ??= DOMPurify(window);
  return purifier.sanitize(html, {
    USE_PROFILES: { html: true, svg: true },
    FORBID_TAGS: ['area', 'audio', 'dialog', 'form', 'map', 'source', 'template', 'track', 'video'],
    // A style sheet at the very beginning would be parsed into the head, and lost.
    FORCE_BODY: true,
    // A native host serves inline pictures under a scheme of its own.
    ALLOW_UNKNOWN_PROTOCOLS: true,
  });
}
