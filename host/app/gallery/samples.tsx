import { Decoration, EditorView, WidgetType } from '@codemirror/view';
import type { ComponentChildren } from 'preact';
import { useEffect, useMemo, useRef } from 'preact/hooks';
import { createEditor, type EditorOptions } from '../../../src/editor/setup/createEditor';
import { BlockWidgetHost } from '../../../src/editor/widgets/BlockWidgetHost';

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
  const place = { from: 0, to: 1, block: true, inline: false, staysDrawn: false, isPicture: false, name: 'Sample' };
  return new BlockWidgetHost({ ...place, source, make: () => widget });
}

/** A text in a real editor, as wide as a note. */
export function EditorSample({ doc, extensions, editable, language }: Omit<EditorOptions, 'parent'>) {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!place.current) return;
    return createEditor({ doc, editable, extensions, language, parent: place.current }).destroy;
  }, [doc, editable, extensions, language]);
  return <div class="gallery-flush" ref={place} />;
}

/** A small screen on which an overlay lies still: it takes no focus and no press. */
export function StillScreen({ height, children }: { readonly height: number; readonly children: ComponentChildren }) {
  return (
    <div class="gallery-screen" style={{ height: `${height / 16}rem` }} inert>
      {children}
    </div>
  );
}

/** Brings an overlay to life. */
export function OpenButton({
  label,
  onOpen,
}: {
  readonly label: string;
  readonly onOpen: (button: HTMLElement) => void;
}) {
  return (
    <button type="button" class="orvu-btn" onClick={(event) => onOpen(event.currentTarget)}>
      <span>{label}</span>
    </button>
  );
}
