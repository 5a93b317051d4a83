import type { EditorView } from '@codemirror/view';

/**
 * Works around @codemirror/view 6.44.3. Where Chromium rewrites more than a line by itself, CodeMirror reads the text back
 * from the DOM. It forgets the line end behind a block widget, and would glue the next line to it: its line tiles don't
 * say that they are blocks. This patches their private prototype, reached through the first line that is drawn.
 *
 * Remove once "a text that Chromium has rewritten …" in livePreviewWidgets.test.ts passes without it.
 */
export function keepLineBreaks({ contentDOM }: EditorView): void {
  const line: unknown = Reflect.get(contentDOM.querySelector('.cm-line') ?? {}, 'cmTile');
  if (line instanceof Object) Reflect.set(Object.getPrototypeOf(line), 'isBlock', () => true);
}
