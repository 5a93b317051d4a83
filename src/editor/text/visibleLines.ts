import type { Line } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';

/** The lines that an editor has drawn, in order. Of a very long one only parts may be there. */
export function* visibleLines(view: EditorView): Generator<Line> {
  const { doc } = view.state;
  let next = 0;
  for (const { from, to } of view.visibleRanges) {
    while (next <= doc.length) {
      const line = doc.lineAt(Math.max(from, next));
      if (line.from > to) break;
      yield line;
      next = line.to + 1;
    }
  }
}
