import { BoundedCache } from '../../shared/boundedCache';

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
export function keepFields(box: HTMLElement, place: string): void {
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
