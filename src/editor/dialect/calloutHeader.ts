import { calloutHeaderPattern, calloutKinds } from './calloutKinds';

export interface CalloutHeader {
  /** One of the known kinds, or a kind of the writer's own as a slug. */
  readonly kind: string;
  /** The word as it is written. */
  readonly raw: string;
  readonly known: boolean;
  readonly foldable: boolean;
  readonly collapsed: boolean;
  /** Where the line goes on after the header. */
  readonly headerEnd: number;
}

/** Reads "> [!tip]- Title". Null for a line that starts no callout. */
export function parseCalloutHeader(line: string): CalloutHeader | null {
  const match = calloutHeaderPattern.exec(line);
  if (!match) return null;
  const [{ length: headerEnd }, raw = '', fold] = match;
  const knownKind = calloutKinds.get(raw.toLowerCase());
  return {
    kind: knownKind ?? ownKind(raw),
    raw,
    known: knownKind !== undefined,
    foldable: fold !== '',
    collapsed: fold === '-',
    headerEnd,
  };
}

/** Reads the header of a callout behind any number of quote markers; `at` is the marker that belongs to it. */
export function parseNestedCalloutHeader(line: string): { readonly at: number; readonly header: CalloutHeader } | null {
  const at = /^[ \t>]*/.exec(line)?.[0].lastIndexOf('>') ?? -1;
  const header = at < 0 ? null : parseCalloutHeader(line.slice(at));
  return header && { at, header: { ...header, headerEnd: at + header.headerEnd } };
}

function ownKind(word: string): string {
  const slug = word.toLowerCase().replace(/-+/g, '-').slice(0, 32);
  return slug.replace(/^-|-$/g, '') || 'note';
}
