import { errorText, withoutKinds } from '../../bridge/hostErrors';
import { noteMeta } from '../../bridge/indexLookups';
import type { SheetBook, SheetTab } from '../../bridge/records/sheets';
import { vaultStore } from '../../bridge/vaultStore';
import { Prefetcher } from '../../state/vault/Prefetcher';

export const sheetMaxEditableRows = 200_000;
export const sheetMaxEditableCols = 512;

export type LoadedSheetBook =
  | { readonly book: SheetBook; readonly hash: string | null; readonly error?: never }
  | { readonly error: string; readonly book?: never; readonly hash?: never };

export function isPastEditableLimit({ rows, cols }: SheetTab): boolean {
  return rows > sheetMaxEditableRows || cols > sheetMaxEditableCols;
}

function readBook(path: string): LoadedSheetBook {
  // The hash first: should the file change in between, the next write is refused rather than let through.
  const hash = noteMeta(path)?.hash ?? null;
  return { book: vaultStore().sheet(path), hash };
}

/** What a sheet is opened with. Notes prefetch those that come into sight next. */
export const bookPrefetcher = new Prefetcher(readBook);

/** The book, and the hash that a write must name. */
export function loadSheetBook(path: string, read = readBook): LoadedSheetBook {
  try {
    return read(path);
  } catch (error) {
    return { error: withoutKinds(errorText(error)) };
  }
}

/** The bare reason of a refusal to edit. Any other text stays whole. */
export function stripSheetErrorPrefix(text: string): string {
  const marker = text.indexOf(': cannot safely edit ');
  if (marker < 0) return text;
  const refusal = text.slice(marker + 2);
  const reason = refusal.indexOf(': ');
  return reason < 0 ? refusal : refusal.slice(reason + 2);
}
