/*
 * Shows a text file in a CodeMirror editor that can outlive the component. `open` attaches the
 * editor to the body element and puts it into a signal, from which the bar, the saving notice and
 * the layout effect take it. The cleanup that `open` returns undoes this and hands the editor back
 * to the cache, which keeps it for as long as its leaf exists. Focus and measuring are separate
 * from attaching, since a pane can be mounted without being shown.
 */
import { effect, useSignal } from '@preact/signals';
import { useCallback, useLayoutEffect, useRef } from 'preact/hooks';
import { windowOwnerOf } from '../../bridge/desktop/windowInfo';
import { setEditorFrozen } from '../../editor/autosave/autosave';
import { languageLabel } from '../../editor/code/codeLanguages';
import { setCurrentCodeEditor } from '../../editor/currentEditor';
import { readScrollMemory, restoreScrollPosition } from '../../editor/noteEditor/scrollMemory';
import { Icon } from '../../shared/icons/Icon';
import { baseName } from '../../shared/pathParts';
import { fileIconOf } from '../../state/explorer/fileIcons';
import { quickSwitcherState } from '../../state/quickSwitcher/quickSwitcher';
import type { FileEditor } from '../notePane/openFileEditor';
import { ReadError } from '../notePane/ReadError';
import { SavingNotice } from '../notePane/SavingNotice';
import { useTextEditor } from '../notePane/useTextEditor';
import { attachCodeEditor, detachCodeEditor } from './codeEditors';

interface CodeViewProps {
  readonly path: string;
  /** The id of its leaf, perhaps followed by ":" and more. */
  readonly mountId: string;
  /** How it was left. */
  readonly initialView?: unknown;
  /**
   * Turning true makes the editor measure itself again, and take the focus if it may.
   */
  readonly shown: boolean;
  /** Whether it may take the focus when it is shown. On a phone that would bring up the keyboard. */
  readonly focusable: boolean;
}

/** A file as plain text, with the colours of its language. */
export function CodeView({ path, mountId, initialView, shown, focusable }: CodeViewProps) {
  const body = useRef<HTMLDivElement>(null);
  // A signal and not a ref, so that the component draws again when an editor is attached or taken
  // away.
  const editor = useSignal<FileEditor | null>(null);
  // The file comes as an argument, so a change of `path` alone leaves this callback the same;
  // another mount id or initial view makes a new one.
  const open = useCallback(
    (file: string) => {
      // Without an element there is nowhere to put an editor. The empty function lets the caller
      // clean up in the same way.
      if (!body.current) return () => {};
      const attached = attachCodeEditor(mountId, file, body.current);
      const { view } = attached.handle;
      editor.value = attached;
      setCurrentCodeEditor(attached.handle);
      const memory = readScrollMemory(initialView);
      const stopRestoring = memory ? restoreScrollPosition(view, view.scrollDOM, memory) : () => {};
      // Follows the path signal of the editor and not `file`, so the check runs again when the
      // editor's path changes. The editor is frozen while `windowOwnerOf` names an owner for that
      // path.
      const stopFreezing = effect(() => setEditorFrozen(view, windowOwnerOf(attached.path.value) !== null));
      // The effect has to stop here: a kept editor lives on, and the effect would go on freezing
      // and thawing it from a pane that is gone. Detaching comes last because it may close the
      // view that the steps before it still refer to.
      return () => {
        stopRestoring();
        stopFreezing();
        setCurrentCodeEditor(null);
        editor.value = null;
        detachCodeEditor(mountId);
      };
    },
    [mountId, initialView],
  );
  const { failure, retry } = useTextEditor(path, editor, open);

  const view = editor.value?.handle.view;
  // A layout effect runs before the browser paints, so the measuring below counts for the first
  // visible frame. `view` is among the dependencies because the editor may arrive after the pane
  // is shown.
  useLayoutEffect(() => {
    if (!shown) return;
    view?.requestMeasure();
    // Has CodeMirror measure now: else the numbers stand beside the wrong lines in the first frame.
    view?.coordsAtPos(0);
    // An open quick switcher keeps the focus, or typing would land in the file. `peek` reads its
    // state without subscribing to it.
    if (focusable && !quickSwitcherState.peek()) view?.focus();
  }, [view, shown, focusable]);

  return (
    <div class="orvu-code" data-orvu-path={path}>
      <div class="orvu-code-bar">
        <Icon name={fileIconOf(path)} size={14} />
        <span class="orvu-code-name" title={path}>
          {baseName(path)}
        </span>
        <span class="orvu-code-lang">{languageLabel(path)}</span>
        {editor.value?.isDirty.value && <span class="orvu-code-dot" role="status" aria-label="Unsaved changes" />}
      </div>
      {editor.value && <SavingNotice editor={editor.value} />}
      {failure !== null && <ReadError failure={failure} onRetry={retry} />}
      <div ref={body} class="orvu-code-body" />
    </div>
  );
}
