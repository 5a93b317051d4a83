import { decodeLinkPath } from '../../shared/text/linkText';
import { openUrl } from '../../state/openUrl';
import { createMailDraft, type DraftText } from '../drafts/createMailDraft';

/** The recipient of a `mailto:` link, without its query. */
export function mailtoAddress(url: string): string {
  return decodeLinkPath(url.slice('mailto:'.length).replace(/\?.*/s, ''));
}

export function composeTo(address: string, text: DraftText = {}): void {
  createMailDraft({ mode: 'new', to: [address], text });
}

/** None for a fragment that is wrongly encoded. */
function fragmentTarget(frame: Document, fragment: string): Element | undefined {
  try {
    const name = decodeURIComponent(fragment);
    return frame.getElementById(name) ?? frame.getElementsByName(name)[0];
  } catch {
    return undefined;
  }
}

/** Web links open outside the app, `mailto:` starts a draft, a fragment scrolls. Any other link does nothing. */
export function handleMailLink(href: string, frame?: Document): void {
  if (/^https?:\/\//i.test(href)) openUrl(href, true);
  else if (/^mailto:/i.test(href)) {
    const address = mailtoAddress(href);
    if (address !== '') composeTo(address);
  } else if (frame && /^#./s.test(href)) fragmentTarget(frame, href.slice(1))?.scrollIntoView({ block: 'start' });
}
