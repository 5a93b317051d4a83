import {
  type Completion,
  type CompletionContext as CompletionRequest,
  type CompletionResult,
  pickedCompletion,
} from '@codemirror/autocomplete';
import type { EditorView } from '@codemirror/view';
import { baseName } from '../../bridge/paths';
import { toast } from '../../shared/toast/toast';
import { chooseFile } from '../../state/fileChooser';
import { userState } from '../../state/userState';
import { resolveLinkTarget } from '../../state/vault/linkTargets';
import type { CompletionContext } from './completionExtension';
import { insertSnippet, rememberInsertRecent } from './insertSnippet';
import { completionResult, rankCompletions } from './rankCompletions';
import { type SlashItem, slashItems } from './slashItems';
import { linkTextFor } from './wikilinkCompletion';

// A cover belongs to the note's head, which notes don't have yet.
const offered = slashItems.filter(({ action }) => action !== 'cover');

const haystacks = offered.map(({ label, id, keywords }) => [label, id, ...keywords].join(' '));

/** The menu of things to insert after "/". */
export function completeSlash(request: CompletionRequest, { slash }: CompletionContext): CompletionResult | null {
  const typed = slash() && request.matchBefore(/(?:^|[ \t\uFEFF])\/[\p{L}\p{N}-]*$/u);
  if (!typed) return null;
  const query = typed.text.slice(typed.text.indexOf('/') + 1);
  const ranked =
    query === '' ? rankCompletions('', orderByInsertRecents(offered)) : rankCompletions(query, offered, haystacks);
  return completionResult(request.pos - query.length - 1, request.pos, ranked, slashItemApplier);
}

/** What was inserted lately comes first, the rest keeps its order. */
export function orderByInsertRecents(items: readonly SlashItem[]): readonly SlashItem[] {
  const recent = userState().insertRecents.flatMap((id) => items.find((item) => item.id === id) ?? []);
  return [...new Set([...recent, ...items])];
}

function slashItemApplier(label: string) {
  return (view: EditorView, option: Completion, from: number, to: number): void => {
    const item = offered.find((candidate) => candidate.label === label);
    if (!item) return;
    rememberInsertRecent(item.id);
    if (!item.needs) {
      insertSnippet(view, item, { from, to });
      return;
    }
    view.dispatch({
      changes: { from, to },
      userEvent: 'delete.complete',
      annotations: pickedCompletion.of(option),
    });
    void chooseFile(item.needs).then((path) => path !== null && insertFileItem(view, item, path));
  };
}

/** Inserts an item with the file that it needs, at the caret. False for a file whose name no link can hold. */
export function insertFileItem(view: EditorView, item: SlashItem, path: string): boolean {
  const text = linkTextFor(path, resolveLinkTarget);
  if (text !== null) return insertSnippet(view, item, null, text);
  toast(`No link can lead to “${baseName(path)}”: its name has one of # | [ ]`, undefined, 'error');
  return false;
}
