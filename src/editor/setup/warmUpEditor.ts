import type { Extension } from '@codemirror/state';
import { createEditor } from './createEditor';

const blocks = `
# A

b **c** *c* ==c== [[d]] [e](f) \`g\` #g

## A

- [ ] h
- [x] h
- i

> i

> [!tip] j
> k

| l |
| - |
| m |

\`\`\`
n
\`\`\`
`;

const sample = `---\na: b\n---\n${blocks.repeat(4)}`;

/**
 * Makes a small editor that nobody sees or hears of, and ends it at once. V8 compiles a function when it first runs:
 * what runs here, while nobody waits, is half the time that the first note would need to open.
 */
export function warmUpEditor(extensions: Extension): void {
  const place = document.createElement('div');
  place.inert = true;
  place.style.cssText = 'position: fixed; inset: 0; visibility: hidden';
  // In the type of a note: Chromium sets up each size and weight of a variable font when it is first needed.
  place.className = 'orvu-note';
  const parent = place.appendChild(Object.assign(document.createElement('div'), { className: 'orvu-note-body' }));
  document.body.append(place);
  const { view, destroy } = createEditor({ doc: sample, editable: true, extensions, parent });
  view.dispatch({ selection: { anchor: sample.length }, scrollIntoView: true });
  // Asking for a place makes CodeMirror measure itself without waiting for a frame.
  view.coordsAtPos(0);
  destroy();
  place.remove();
}
