import { Decoration, EditorView, WidgetType } from '@codemirror/view';
import { useMemo } from 'preact/hooks';
import { BlockWidgetHost } from '../../../src/editor/widgets/BlockWidgetHost';
import { EditorSample } from './EditorSample';

/** One line of a note: a widget that has it for itself, or words with widgets among them. */
export type SampleLine = WidgetType | string | readonly (WidgetType | string)[];

/** Lines of a note in a real editor, with widgets in place of a source that nobody sees. */
export function NoteSample({ lines }: { readonly lines: readonly SampleLine[] }) {
  const { doc, extensions } = useMemo(() => layOut(lines), [lines]);
  return <EditorSample doc={doc} extensions={extensions} editable={false} language={null} />;
}

function layOut(lines: readonly SampleLine[]) {
  let doc = '';
  const ranges = [];
  for (const [index, line] of lines.entries()) {
    if (index > 0) doc += '\n';
    if (line instanceof WidgetType) ranges.push(replace(doc.length, inBox(line, `${index}`), true));
    for (const piece of [line].flat()) {
      if (piece instanceof WidgetType && piece !== line) ranges.push(replace(doc.length, piece, false));
      doc += typeof piece === 'string' ? piece : '…';
    }
  }
  return { doc, extensions: EditorView.decorations.of(Decoration.set(ranges)) };
}

function replace(from: number, widget: WidgetType, block: boolean) {
  return Decoration.replace({ widget, block }).range(from, from + 1);
}

function inBox(widget: WidgetType, source: string): WidgetType {
  const place = { from: 0, to: 1, block: true, inline: false, staysDrawn: false, name: 'Sample' };
  return new BlockWidgetHost({ ...place, source, make: () => widget });
}
