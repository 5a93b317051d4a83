import { isImeKey } from '../../src/shared/keyboard';

/** Arrow keys go through the rows; from the search field, Enter opens the first one. */
export function moveByKey(event: KeyboardEvent): void {
  const { currentTarget: list, target, key } = event;
  if (!(list instanceof HTMLElement) || !(target instanceof HTMLElement)) return;
  const isSearching = target instanceof HTMLInputElement;
  const opens = isSearching && key === 'Enter' && !isImeKey(event);
  const step = key === 'ArrowDown' || opens ? 1 : key === 'ArrowUp' ? -1 : 0;
  const stops = [...list.querySelectorAll<HTMLElement>('input, .orvu-list-row')];
  const at = stops.indexOf(target);
  const next = stops[at + step];
  if (step === 0 || at < 0 || !next) return;
  event.preventDefault();
  next.focus();
  if (opens) next.click();
}
