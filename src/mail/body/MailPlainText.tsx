import type { ComponentChild } from 'preact';
import { useMemo, useState } from 'preact/hooks';
import { handleMailLink } from './mailLinks';

const url = String.raw`https?://[^\s<>"')\]]*[^\s<>"')\].,;:!?]`;
const addressCharacter = String.raw`[^\s@<>()"',;:]`;
// An address is looked for only where a word begins: from every letter, a long line of base64 would take minutes.
const address = String.raw`(?<!${addressCharacter})${addressCharacter}+@${addressCharacter}+\.[A-Za-z]{2,}`;
const linkPattern = new RegExp(`(${url})|${address}`, 'g');

function link(text: string, href: string) {
  const onClick = (event: MouseEvent) => {
    event.preventDefault();
    handleMailLink(href);
  };
  return (
    <a href={href} onClick={onClick}>
      {text}
    </a>
  );
}

/** The text in pieces, with web addresses and e-mail addresses as links. */
export function linkifyMailText(text: string): ComponentChild[] {
  const pieces: ComponentChild[] = [];
  let end = 0;
  for (const { 0: found, 1: webAddress, index } of text.matchAll(linkPattern)) {
    pieces.push(text.slice(end, index), link(found, webAddress ?? `mailto:${found}`));
    end = index + found.length;
  }
  return [...pieces, text.slice(end)];
}

/**
 * Parts of a long text: whole lines, or words where a line is longer. Chromium's time for a paragraph can grow with the square
 * of its length, and parts out of sight aren't laid out at all.
 */
const textPart = /.{1,5000}(?:\n|$)|.{1,5000}(?:\s|$)|.{1,5000}/gsu;

function Linkified({ text }: { readonly text: string }) {
  const parts = useMemo(() => Array.from(text.matchAll(textPart), ({ 0: part, index }) => ({ part, index })), [text]);
  if (parts.length < 2) return <TextPart text={text} />;
  return parts.map(({ part, index }) => (
    <div key={index} class="orvu-mail-text-part">
      <TextPart text={part} />
    </div>
  ));
}

function TextPart({ text }: { readonly text: string }) {
  return <>{useMemo(() => linkifyMailText(text), [text])}</>;
}

/** A mail without HTML. What it quotes, from `quoteAt` on, starts folded. */
export function MailPlainText({ text, quoteAt = 0 }: { readonly text: string; readonly quoteAt?: number | undefined }) {
  const [showsQuote, setShowsQuote] = useState(false);
  const hasQuote = quoteAt > 0 && quoteAt < text.length;
  return (
    <div class="orvu-mail-text">
      <Linkified text={hasQuote ? text.slice(0, quoteAt).trimEnd() : text} />
      {hasQuote && (
        <button
          type="button"
          class="orvu-mail-quote-toggle orvu-hit"
          title={showsQuote ? 'Hide quoted text' : 'Show quoted text'}
          aria-expanded={showsQuote}
          onClick={() => setShowsQuote(!showsQuote)}
        >
          ···
        </button>
      )}
      {hasQuote && showsQuote && (
        <div class="orvu-mail-text-quote">
          <Linkified text={text.slice(quoteAt)} />
        </div>
      )}
    </div>
  );
}
