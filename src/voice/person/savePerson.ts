import type { VoicePersonSettings } from '../../bridge/records/voice';
import { voiceHost } from '../../bridge/services/voice';
import { ignoreSecondTap } from '../../shared/secondTap';
import { toast, toastError } from '../../shared/toast/toast';
import { setVoicePerson } from '../engine/voiceSettings';
import { showStoredSettings, voicePerson } from '../engine/voiceState';
import type { DictionaryEntry, VoiceSnippet } from './personLimits';

/** The fields to store; null for none. */
type PersonEdit = (person: VoicePersonSettings) => Partial<VoicePersonSettings> | null;
type ListEdit<Item> = (items: readonly Item[]) => readonly Item[];

let lastSave: Promise<unknown> = Promise.resolve();

/**
 * Lists are sent whole, so saves run one after another, each from the record as the host then has it: another window or
 * device may have changed it. Answers whether something was stored, and rejects when a request does.
 */
export function changePerson(edit: PersonEdit): Promise<boolean> {
  const save = lastSave.then(async () => {
    // A page that is being left may not live to hear the answer.
    const person = document.hidden ? voicePerson.peek() : await voiceHost.getPerson();
    const fields = person && edit(person);
    return fields !== null && (await setVoicePerson(fields)).ok;
  });
  lastSave = save.catch(() => {});
  return save;
}

/** Saves an edit that was made on a page. A failed request is toasted with `failureText`; a refusal says nothing. */
export async function savePerson(edit: PersonEdit, failureText?: string): Promise<boolean> {
  const isSaved = await changePerson(edit).catch(() => {
    if (failureText) toastError(failureText);
    return false;
  });
  if (!isSaved) showStoredSettings();
  return isSaved;
}

export function saveDictionary(edit: ListEdit<DictionaryEntry>): Promise<boolean> {
  return savePerson(({ dictionary }) => ({ dictionary: edit(dictionary) }), "Couldn't save the dictionary");
}

export function saveSnippets(edit: ListEdit<VoiceSnippet>): Promise<boolean> {
  return savePerson(({ snippets }) => ({ snippets: edit(snippets) }), "Couldn't save snippets");
}

/** Takes an entry off a list, and offers to put it back where it stood. */
export async function removeEntry<Item>(
  save: (edit: ListEdit<Item>) => Promise<boolean>,
  isIt: (item: Item) => boolean,
  name: string,
): Promise<void> {
  ignoreSecondTap();
  let before: readonly Item[] = [];
  const isSaved = await save((all) => {
    before = all;
    return all.filter((item) => !isIt(item));
  });
  if (!isSaved) return;
  const place = before.findIndex(isIt);
  const putBack = (all: readonly Item[]) =>
    all.some(isIt) ? all : [...all.slice(0, place), ...before.filter(isIt), ...all.slice(place)];
  toast(`Removed “${name}”`, { label: 'Undo', run: () => save(putBack) });
}
