import type { EditorView } from '@codemirror/view';
import type { TargetedKeyboardEvent } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { stripNoteExtension } from '../../bridge/noteNames';
import { bodyStart, titleField, titleRevision } from '../../editor/title/titleField';
import { nameRefusal } from '../../shared/dialog/askForName';
import { isImeKey } from '../../shared/keyboard';
import { baseName } from '../../shared/pathParts';
import { toastError } from '../../shared/toast/toast';
import { renamePath } from '../../state/files/moveFiles';
import { preferences } from '../../state/settings/preferences';

/** Files that are a page of their own, title included. */
const pageExtensionPattern = /\.(?:base|html?)$/i;

/** Whether the first heading of a note is shown as its title, and so hidden in its text. */
export function showsInlineTitle(path: string, isDir: boolean): boolean {
  return preferences.value.inlineTitle && !isDir && !pageExtensionPattern.test(path);
}

/** Writes only what differs: setting the same text again would move the caret. */
function setTextAndEmptyFlag(element: HTMLElement, text: string): void {
  if (element.textContent !== text) element.textContent = text;
  const empty = String(text.trim() === '');
  if (element.dataset.empty !== empty) element.dataset.empty = empty;
}

interface InlineTitleProps {
  /** The note. */
  readonly path: string;
  /** The note, or the folder of a folder's page. */
  readonly page: string;
  readonly view: EditorView | null;
  readonly isDir: boolean;
  readonly editable: boolean;
}

/** The title of a page. It edits the note's first heading; where there is none, it renames the file or folder. */
export function InlineTitle({ path, page, view, isDir, editable }: InlineTitleProps) {
  const field = useRef<HTMLDivElement>(null);
  /** What the field held when it took the focus. The heading may have been changed elsewhere since. */
  const untouched = useRef<string | null>(null);
  titleRevision.value;
  const headingNow = () => (showsInlineTitle(path, isDir) && view?.state.field(titleField, false)?.heading) || null;
  const name = baseName(page);
  const heading = headingNow();
  const shown = heading?.text ?? stripNoteExtension(name);
  useLayoutEffect(() => {
    if (field.current && field.current !== document.activeElement) setTextAndEmptyFlag(field.current, shown);
  });
  if (!view || !preferences.value.inlineTitle || pageExtensionPattern.test(page)) return null;

  const commit = (element: HTMLElement) => {
    const text = (element.textContent ?? '').replace(/[\r\n]+/g, ' ').trim();
    // What comes of it is rendered anew, so a rename that is refused leaves the old name.
    setTextAndEmptyFlag(element, shown);
    if (text === '' || text === shown || text === untouched.current) return;
    const range = headingNow();
    if (range) view.dispatch({ changes: { from: range.textFrom, to: range.textTo, insert: text } });
    if (range || heading) return;
    const refusal = nameRefusal(page, text);
    if (refusal !== null) toastError(refusal);
    else renamePath(page, text + name.slice(shown.length));
  };
  const onKeyDown = (event: TargetedKeyboardEvent<HTMLDivElement>) => {
    const { key, currentTarget } = event;
    if (isImeKey(event) || (key !== 'Enter' && key !== 'Escape')) return;
    event.preventDefault();
    if (key === 'Escape') setTextAndEmptyFlag(currentTarget, shown);
    currentTarget.blur();
    if (key === 'Escape') return;
    view.dispatch({ selection: { anchor: bodyStart(view.state) } });
    view.focus();
  };

  return (
    // biome-ignore lint/a11y/useSemanticElements: a title wraps and grows, which an input can't
    <div
      ref={field}
      class="orvu-inline-title"
      role="textbox"
      tabIndex={0}
      dir="auto"
      aria-label="Title"
      aria-readonly={editable ? undefined : true}
      data-placeholder="Untitled"
      title={heading ? 'Edits the first heading' : isDir ? 'Renames the folder' : 'Renames the file'}
      contentEditable={editable ? 'plaintext-only' : false}
      onInput={({ currentTarget }) => setTextAndEmptyFlag(currentTarget, currentTarget.textContent ?? '')}
      onKeyDown={onKeyDown}
      onFocus={({ currentTarget }) => {
        untouched.current = currentTarget.textContent;
      }}
      onBlur={({ currentTarget }) => commit(currentTarget)}
    />
  );
}
