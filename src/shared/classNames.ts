/** The value of a `class` attribute: `classNames('orvu-row', isDone && 'is-done')`. */
export function classNames(...names: readonly (string | false | null | undefined)[]): string {
  return names.filter(Boolean).join(' ');
}
