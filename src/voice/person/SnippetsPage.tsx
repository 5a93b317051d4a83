/*
 * Shows the stored snippets as a table, with a row for adding one on top. The list is read from
 * the `voicePerson` signal, and each change is handed to `saveSnippets` as a function of the
 * current list. New snippets are checked twice, on the click and again while saving. An existing
 * text is saved when its box is left, without a button. A snippet is known by its phrase, which
 * can't be edited in place, only removed and added anew.
 */
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { IconButton } from '../../shared/controls/IconButton';
import { TextButton } from '../../shared/controls/TextButton';
import { toastError } from '../../shared/toast/toast';
import { voicePerson } from '../engine/voiceState';
import { ElsewherePage, VoicePageFrame } from '../VoicePageFrame';
import { snippetInsertMax, snippetSayMax, type VoiceSnippet } from './personLimits';
import { SavedTextArea } from './SavedTextArea';
import { removeEntry, saveSnippets } from './savePerson';
import { useAddRow } from './useAddRow';

/** Whether the phrase is free. If not, a toast says so. */
function admits(snippets: readonly VoiceSnippet[], phrase: string): boolean {
  // Case doesn't count: with "My address" stored, "my address" is taken. Spaces within the phrase
  // do count.
  const isTaken = snippets.some(({ say }) => say.toLowerCase() === phrase.toLowerCase());
  if (isTaken) toastError(`“${phrase}” is already a snippet`);
  return !isTaken;
}

function addSnippet(say: string, insert: string): Promise<boolean> {
  // The list may have changed since the click, so the phrase is checked against the one being
  // saved. If it has been taken meanwhile, the list stays as it is.
  return saveSnippets((all) => (admits(all, say) ? [...all, { say, insert }] : all));
}

function AddSnippetRow() {
  const { name, text, submit } = useAddRow('snippets');
  // The same trimmed phrase decides whether the button is enabled and whether the phrase is free,
  // so spaces around it don't make it a new one.
  const phrase = name.value.trim();
  const add = () => {
    // The button is disabled while the phrase or the text is blank, and it is the only way here,
    // so neither is checked again.
    if (admits(voicePerson.peek()?.snippets ?? [], phrase)) void submit(addSnippet);
  };
  return (
    <tr>
      <td>
        <input
          class="orvu-input"
          aria-label="Say"
          placeholder="my address"
          maxLength={snippetSayMax}
          autocapitalize="off"
          value={name.value}
          onInput={(event) => (name.value = event.currentTarget.value)}
        />
      </td>
      <td>
        <textarea
          class="orvu-input orvu-textarea"
          rows={2}
          aria-label="Insert"
          maxLength={snippetInsertMax}
          value={text.value}
          onInput={(event) => (text.value = event.currentTarget.value)}
        />
      </td>
      <td class="orvu-voice-row-actions">
        <TextButton
          label="Add"
          mods="mod-secondary"
          disabled={phrase === '' || text.value.trim() === ''}
          onClick={add}
        />
      </td>
    </tr>
  );
}

function SnippetRow({ say, insert }: VoiceSnippet) {
  const store = (text: string) => {
    // The box hands over its text each time it is left, so an unchanged one is dropped before it
    // causes a save. Mapping over the current list changes just the matching snippet, and doesn't
    // bring back one that was removed in the meantime.
    if (text !== insert)
      void saveSnippets((all) => all.map((one) => (one.say === say ? { ...one, insert: text } : one)));
  };
  // Matches the exact phrase, as `store` does, while `admits` ignores case.
  const remove = () => removeEntry(saveSnippets, (one) => one.say === say, say);
  return (
    <tr>
      <td dir="auto">{say}</td>
      <td>
        <SavedTextArea value={insert} label={`Insert for ${say}`} maxLength={snippetInsertMax} onLeave={store} />
      </td>
      <td class="orvu-voice-row-actions">
        <IconButton icon="x" size={13} label={`Remove ${say}`} title="Remove" onClick={remove} />
      </td>
    </tr>
  );
}

/** Phrases that, said on their own, insert a stored text. */
export function SnippetsPage() {
  // Subscribes the page to the settings. An empty list still shows the table, so that a first
  // snippet can be added, with a notice below it.
  const snippets = voicePerson.value?.snippets;
  if (!snippets) return <ElsewherePage title="Snippets" icon="text-quote" what="Snippets live" it="them" />;
  return (
    <VoicePageFrame title="Snippets">
      <p class="orvu-voice-note">
        {'Say the phrase on its own to insert the text. {{date}} and {{time}} work, as in templates.'}
      </p>
      <table class="orvu-voice-table mod-settings mod-snippets">
        <thead>
          <tr>
            <th>Say</th>
            <th>Insert</th>
            <td />
          </tr>
        </thead>
        <tbody>
          <AddSnippetRow />
          {snippets.map((snippet) => (
            <SnippetRow key={snippet.say} {...snippet} />
          ))}
        </tbody>
      </table>
      {snippets.length === 0 && <NoticeBlock class="orvu-voice-empty" icon="text-quote" title="No snippets yet." />}
    </VoicePageFrame>
  );
}
