import {
  type Completion,
  type CompletionContext as CompletionRequest,
  type CompletionResult,
  pickedCompletion,
} from '@codemirror/autocomplete';
import type { EditorView } from '@codemirror/view';
import { folderNotePath } from '../../bridge/paths';
import { baseName } from '../../shared/pathParts';
import { toastError } from '../../shared/toast/toast';
import { addCover } from '../../state/explorer/addCover';
import { chooseFile } from '../../state/fileChooser';
import { activeLeaf } from '../../state/leaves';
import { userState } from '../../state/userState';
import { linkTextTo } from '../../state/vault/linkTargets';
import type { CompletionContext } from './completionExtension';
import { insertSnippet, rememberInsertRecent } from './insertSnippet';
import { completionResult, hasTextBefore, onlySuggest, rankCompletions } from './rankCompletions';
import { type SlashItem, slashItems } from './slashItems';

const haystacks = slashItems.map(({ label, id, keywords }) => [label, id, ...keywords].join(' '));

/** The menu of things to insert after "/". */
export function completeSlash(request: CompletionRequest, { path, slash }: CompletionContext): CompletionResult | null {
  const typed = slash() && request.matchBefore(/(?:^|[ \t\uFEFF])\/[\p{L}\p{N}-]*$/u);
  if (!typed) return null;
  const query = typed.text.slice(typed.text.indexOf('/') + 1);
  const ranked =
    query === ''
      ? rankCompletions('', orderByInsertRecents(slashItems))
      : rankCompletions(query, slashItems, haystacks);
  const from = request.pos - query.length - 1;
  const result = completionResult(from, request.pos, ranked, (label) => slashItemApplier(label, path));
  // "km /h" is no command, while "km /table" is one.
  return hasTextBefore(request.state, from) && !isNamed(ranked[0]?.label, query) ? onlySuggest(result) : result;
}

/** Whether a word of an item was written out. */
function isNamed(label: string | undefined, query: string): boolean {
  const words = haystacks[slashItems.findIndex((item) => item.label === label)]?.toLowerCase().split(/[ .]/);
  return words?.includes(query.toLowerCase()) ?? false;
}

/** What was inserted lately comes first, the rest keeps its order. */
function orderByInsertRecents(items: readonly SlashItem[]): readonly SlashItem[] {
  const recent = userState().insertRecents.flatMap((id) => items.find((item) => item.id === id) ?? []);
  return [...new Set([...recent, ...items])];
}

function slashItemApplier(label: string, notePath: string) {
  return (view: EditorView, option: Completion, from: number, to: number): void => {
    const item = slashItems.find((candidate) => candidate.label === label);
    if (!item) return;
    rememberInsertRecent(item.id);
    if (!item.needs && item.action !== 'cover') {
      insertSnippet(view, item, { from, to });
      return;
    }
    view.dispatch({
      changes: { from, to },
      userEvent: 'delete.complete',
      annotations: pickedCompletion.of(option),
    });
    if (item.needs) void chooseFile(item.needs).then((path) => path !== null && insertFileItem(view, item, path));
    else void addCover(pageShowing(notePath));
  };
}

/** The page of a folder wears the folder's cover, not that of its note. */
function pageShowing(notePath: string): string {
  const leaf = activeLeaf.peek();
  return leaf?.kind === 'folder' && leaf.target && folderNotePath(leaf.target) === notePath ? leaf.target : notePath;
}

/** Inserts an item with the file that it needs, at the caret. False for a file whose name no link can hold. */
export function insertFileItem(view: EditorView, item: SlashItem, path: string): boolean {
  const text = linkTextTo(path, view.dom.dataset.linksFrom, path);
  if (text !== null) return insertSnippet(view, item, null, text);
  toastError(`No link can lead to “${baseName(path)}”: its name has one of # | [ ]`);
  return false;
}
