import type { EditorView } from '@codemirror/view';
import { hostHtml } from '../../bridge/hostHtml';
import { BoundedCache } from '../../shared/boundedCache';
import { showHtml } from '../../shared/html/HtmlContent';
import { widgetClass } from '../preview/previewClasses';
import { SourceWidget } from './SourceWidget';

type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

/** What was filled in, by the place of the fields. */
const filled = new BoundedCache<string, readonly object[]>(100);

const contentOf = (field: Field): object =>
  field instanceof HTMLInputElement && /^(?:checkbox|radio)$/.test(field.type)
    ? { checked: field.checked }
    : { value: field.value };

/**
 * Has the fields of markup from a note hold what somebody has filled in before: the markup is drawn anew when it was out of
 * sight, and when others write beside it. `place` tells one drawing from all others.
 */
function keepFields(box: HTMLElement, place: string): void {
  // Those that components add when they upgrade are none of the note's.
  const fields = [...box.querySelectorAll<Field>('input, textarea, select')];
  if (fields.length === 0) return;
  const known = filled.get(place) ?? [];
  for (const [index, field] of fields.entries()) Object.assign(field, known[index]);
  const keep = () => filled.set(place, fields.map(contentOf));
  box.addEventListener('input', keep);
  // It comes before the fields are empty.
  box.addEventListener('reset', () => setTimeout(keep));
}

/** A component that stands in a note as one `<orvu-…>` element. */
export class HtmlWidget extends SourceWidget {
  constructor(
    private readonly source: string,
    private readonly block: boolean,
    private readonly notePath: string,
  ) {
    super([source, block, notePath]);
  }

  toDOM(view: EditorView): HTMLElement {
    const box = document.createElement(this.block ? 'div' : 'span');
    box.className = this.block ? widgetClass.component : `${widgetClass.component} is-inline`;
    showHtml(box, hostHtml(this.source, this.notePath));
    keepFields(box, `${this.notePath}\n${this.source}`);
    view.requestMeasure();
    return box;
  }
}
