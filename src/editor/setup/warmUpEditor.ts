import type { Extension } from '@codemirror/state';
import { createEditor } from './createEditor';

const sample = `---
a: b
---

# A

b **c** [[d]] [e](f) \`g\`

- [ ] h
- i

> [!tip] j
> k

| l |
| - |
| m |

\`\`\`
n
\`\`\`
`;

/**
 * Makes a small editor that nobody sees or hears of, and ends it at once. V8 compiles a function when it first runs:
 * what runs here, while nobody waits, is half the time that the first note would need to open.
 */
export function warmUpEditor(extensions: Extension): void {
  const place = document.createElement('div');
  place.inert = true;
  place.style.cssText = 'position: fixed; inset: 0; visibility: hidden';
  document.body.append(place);
  const { view, destroy } = createEditor({ doc: sample, editable: true, extensions, parent: place });
  view.dispatch({ selection: { anchor: sample.length }, scrollIntoView: true });
  // Asking for a place makes CodeMirror measure itself without waiting for a frame.
  view.coordsAtPos(0);
  destroy();
  place.remove();
}
