import { useEffect, useRef } from 'preact/hooks';
import { createEditor, type EditorOptions } from '../../../src/editor/setup/createEditor';

/** A text in a real editor, as wide as a note. */
export function EditorSample({ doc, extensions, editable, language }: Omit<EditorOptions, 'parent'>) {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!place.current) return;
    return createEditor({ doc, editable, extensions, language, parent: place.current }).destroy;
  }, [doc, editable, extensions, language]);
  return <div class="gallery-flush" ref={place} />;
}
