import type { EditorView } from '@codemirror/view';

/**
 * Where a browser rewrites more than a line by itself, the package reads the text back from the page. It forgets the line
 * end behind whatever is drawn in place of lines, and would glue the next line to it: its lines don't say that they begin
 * one. From the first line that was ever drawn, this has all of them say so.
 */
export function keepLineBreaks({ contentDOM }: EditorView): void {
  const line: unknown = Reflect.get(contentDOM.querySelector('.cm-line') ?? {}, 'cmTile');
  if (line instanceof Object) Reflect.set(Object.getPrototypeOf(line), 'isBlock', () => true);
}
