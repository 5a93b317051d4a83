/*
 * Reads past dictations from a JSON file in the vault and answers searches in them. Entries are
 * checked and sorted when the file is read; each search then filters that list by deletion, time
 * and text. Deletions are kept in memory beside the list, and the file stays as it is.
 */
import type { DictationEntry } from '../../../src/bridge/records/voice';
import { isFiniteNumber, isText } from '../../../src/shared/recordRules';
import { searchKey } from '../../../src/shared/text/searchKey';
import { isObject, type JsonObject, settingsFile } from '../settingsFile';
import type { Vault } from '../vault';

/** `{entries: [{id, at, text, ms, raw?, app?, inserted?, pending?}]}`, with `at` as local time. Only ever read. */
export const dictationsPath = '.orvu/demo-dictations.json';

function readEntry({ id, at, text, raw, ms, app, inserted, pending }: JsonObject): DictationEntry[] {
  const time = isText(at) ? Date.parse(at) : at;
  // An empty list lets `flatMap` drop the entry. A date that can't be parsed ends here too, as
  // `Date.parse` gives NaN for it.
  if (!isText(id) || !isText(text) || !isFiniteNumber(time)) return [];
  const entry = {
    id,
    at: time,
    text,
    raw: isText(raw) ? raw : text,
    words: text.match(/\S+/g)?.length ?? 0,
    ms: isFiniteNumber(ms) ? ms : 0,
    app: isText(app) ? app : null,
    inserted: inserted !== false,
    audio: false,
    pending: pending === true,
  };
  return [entry];
}

/** Past dictations, the newest first. What is deleted stays away while the host runs. */
export function dictationHistory(vault: Vault) {
  const deleted = new Set<unknown>();
  const stored = settingsFile(vault, dictationsPath, ({ entries }) =>
    (Array.isArray(entries) ? entries : [])
      .filter(isObject)
      .flatMap(readEntry)
      .sort((a, b) => b.at - a.at),
  );
  return {
    list({ query, before, limit }: Readonly<Record<string, unknown>>): DictationEntry[] {
      const sought = isText(query) ? searchKey(query.trim()) : '';
      // `before` is exclusive: of entries at 3, 2 and 1, a `before` of 2 leaves only 1. The limit
      // comes last, so it counts matches and not entries looked at.
      return stored()
        .filter(({ id, at }) => !deleted.has(id) && !(isFiniteNumber(before) && at >= before))
        .filter(({ text, raw }) => searchKey(`${text}\n${raw}`).includes(sought))
        .slice(0, isFiniteNumber(limit) ? limit : undefined);
    },
    delete: (id: unknown) => void deleted.add(id),
  };
}
