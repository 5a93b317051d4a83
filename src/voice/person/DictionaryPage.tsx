/*
 * Shows the personal dictionary as an editable table, with CSV import and export above it. The
 * entries come from the `voicePerson` signal, and the page draws itself again when that changes;
 * no row keeps a copy. Changes go through `saveDictionary` as functions from the current entries
 * to the new ones, so they build on the list as it is when saving, not as it was drawn. The word
 * itself identifies an entry for keys, keeping and removing.
 */
import { IconButton } from '../../shared/controls/IconButton';
import { TextButton } from '../../shared/controls/TextButton';
import { isImeKey } from '../../shared/keyboard';
import { toastError } from '../../shared/toast/toast';
import { voicePerson } from '../engine/voiceState';
import { ElsewherePage, VoicePageFrame } from '../VoicePageFrame';
import { exportDictionaryCsv, importDictionaryCsv } from './dictionaryCsv';
import { type DictionaryEntry, dictionaryLimit, dictionaryWordMax, hasWord } from './personLimits';
import { removeEntry, saveDictionary } from './savePerson';
import { type TypedText, useAddRow } from './useAddRow';

/** Whether the word can be added. If not, a toast says why. */
function admits(entries: readonly DictionaryEntry[], word: string): boolean {
  // The duplicate is looked for first, so a word that is already there gets that message even when
  // the dictionary is full.
  if (hasWord(entries, word)) toastError(`${word} is already in the dictionary`);
  else if (entries.length >= dictionaryLimit) toastError('The dictionary is full (2,000 words)');
  else return true;
  return false;
}

function addWord(word: string, replacement: string): Promise<boolean> {
  // A replacement of nothing but spaces is stored as null, the same as one left out.
  const entry = { word, replace: replacement.trim() || null, by: 'you' } as const;
  // Asks `admits` again, now with the entries being saved, which may differ from those that `add`
  // looked at. A refused word leaves the list as it was.
  return saveDictionary((entries) => (admits(entries, word) ? [...entries, entry] : entries));
}

function AddWordRow() {
  const { name, text, submit } = useAddRow('dictionary');
  const word = name.value.trim();
  const add = () => {
    // Enter in a field gets here even while the button is disabled, so the empty word is turned
    // away here too. Without a loaded dictionary, the check runs against an empty list.
    if (word !== '' && admits(voicePerson.peek()?.dictionary ?? [], word)) void submit(addWord);
  };
  // Called as a plain function rather than used as a component: a component defined in here would
  // be a new type on each render, which would replace the input and lose the focus while typing.
  const cell = (typed: TypedText, label: string, placeholder?: string) => (
    <td>
      <input
        class="orvu-input mod-sm"
        aria-label={label}
        placeholder={placeholder}
        maxLength={dictionaryWordMax}
        autocapitalize="off"
        spellcheck={false}
        value={typed.value}
        onInput={(event) => (typed.value = event.currentTarget.value)}
        onKeyDown={(event) => event.key === 'Enter' && !isImeKey(event) && add()}
      />
    </td>
  );
  return (
    <tr>
      {cell(name, 'Word')}
      {cell(text, 'Replace with', 'Optional')}
      <td class="orvu-voice-row-actions" colSpan={2}>
        <TextButton label="Add" mods="mod-secondary" disabled={word === ''} onClick={add} />
      </td>
    </tr>
  );
}

function WordRow({ word, replace, by }: DictionaryEntry) {
  // Marks a learned word as the person's own. Only `by` changes; the replacement and the place in
  // the list stay. The button is gone once the entry reads 'you'.
  const keep = () => saveDictionary((all) => all.map((one) => (one.word === word ? { ...one, by: 'you' } : one)));
  const remove = () => removeEntry(saveDictionary, (one) => one.word === word, word);
  return (
    <tr>
      <td dir="auto">{word}</td>
      <td dir="auto">{replace}</td>
      <td>
        <span class="orvu-voice-tag orvu-badge">{by === 'you' ? 'You' : 'Learned'}</span>
      </td>
      <td class="orvu-voice-row-actions">
        {by !== 'you' && <TextButton label="Keep" mods="mod-ghost" onClick={keep} />}
        <IconButton icon="x" size={13} label={`Remove ${word}`} title="Remove" onClick={remove} />
      </td>
    </tr>
  );
}

/** The words that the engine should get right. */
export function DictionaryPage() {
  // Reading `value` here subscribes the page. An empty list is still a dictionary and gets the
  // table; only a missing one leads to the other page.
  const entries = voicePerson.value?.dictionary;
  if (!entries)
    return <ElsewherePage title="Dictionary" icon="book-a" what="The dictionary lives" it="the dictionary" />;
  const tools = (
    <span class="orvu-voice-bar">
      <TextButton label="Import CSV" mods="mod-ghost" onClick={importDictionaryCsv} />
      <TextButton
        label="Export CSV"
        mods="mod-ghost"
        disabled={entries.length === 0}
        onClick={() => exportDictionaryCsv(entries)}
      />
    </span>
  );
  return (
    <VoicePageFrame title="Dictionary" tools={tools}>
      <p class="orvu-voice-note">{`Names, jargon and spellings Voice should get right. ${entries.length} of 2,000.`}</p>
      <table class="orvu-voice-table mod-settings mod-dictionary">
        <thead>
          <tr>
            <th>Word</th>
            <th>Replace with</th>
            <th>Added by</th>
            <td />
          </tr>
        </thead>
        <tbody>
          <AddWordRow />
          {entries.map((entry) => (
            <WordRow key={entry.word} {...entry} />
          ))}
        </tbody>
      </table>
    </VoicePageFrame>
  );
}
