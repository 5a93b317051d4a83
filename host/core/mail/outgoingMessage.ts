/*
 * Turns a stored draft into the content that goes out, and hashes a draft so that a later change
 * to it can be noticed. The plain text and the HTML are built side by side from the same pieces in
 * the same order: body, signature, quote. Signature and quoted message are read from the store at
 * each call, so the result follows the store as it is at that moment.
 */
import { sha256Hex } from '../contentHash';
import { escapeHtml } from '../escapeHtml';
import type { MailStore, StoredDraft } from './MailStore';
import { quotedLines } from './messageText';
import { addressText, type MessageContent, type StoredMessage } from './storedMail';

export type RenderMarkdown = (markdown: string) => string;

function quoteOf({ from, date, text, bodyState }: StoredMessage): { readonly text: string; readonly html: string } {
  const when = new Date(date).toLocaleString('en-GB', { dateStyle: 'medium', timeStyle: 'short' });
  const lead = `On ${when}, ${from ? addressText(from) : 'somebody'} wrote:`;
  // A body that isn't ready is quoted as empty, and the lead line still tells who wrote and when.
  const words = bodyState === 'ready' ? text.trim() : '';
  const style = 'margin:0;padding-left:12px;border-left:2px solid #d0d7de;color:#57606a;white-space:pre-wrap';
  return {
    text: `${lead}\n${quotedLines(words)}`,
    html: `<p>${escapeHtml(lead)}</p><blockquote style="${style}">${escapeHtml(words)}</blockquote>`,
  };
}

/** A draft as it goes out, with signature and quote. */
export function outgoingMessage(
  store: MailStore,
  draft: StoredDraft,
  render: RenderMarkdown,
): MessageContent & { html: string } {
  const { displayName, address, signatureMd } = store.account(draft.account);
  const { to, cc, bcc, parts, bodyMd, includeQuote, quoteMessage } = draft;
  const quote = includeQuote && quoteMessage ? quoteOf(store.message(quoteMessage)) : null;
  // A line that was broken while writing arrives broken: "Regards," and the name stay two lines.
  const written = (markdown: string) => `<div style="white-space:pre-line">${render(markdown)}</div>`;
  // Empty pieces of the text are dropped before joining: body "Hi", signature "Ann" and no quote
  // give "Hi", a blank line, "-- " and "Ann".
  return {
    from: { name: displayName, addr: address },
    to,
    cc,
    bcc,
    parts,
    date: Date.now(),
    text: [bodyMd, signatureMd && `-- \n${signatureMd}`, quote?.text].filter(Boolean).join('\n\n'),
    html:
      written(bodyMd) +
      (signatureMd && `<div style="color:#57606a">${written(signatureMd)}</div>`) +
      (quote?.html ?? ''),
  };
}

/** Stands for all that would be sent. */
export function draftHash({
  account,
  to,
  cc,
  bcc,
  subject,
  bodyMd,
  includeQuote,
  quoteMessage,
  parts,
}: StoredDraft): string {
  const files = parts.map(({ filename, bytes }) => [filename, sha256Hex(bytes())]);
  // With the quote switched off its entry is false, so changing quoteMessage alone then leaves the
  // hash as it was.
  const content = [account, to, cc, bcc, subject, bodyMd, includeQuote && quoteMessage, files];
  return sha256Hex(new TextEncoder().encode(JSON.stringify(content)));
}
