/** One line of a select. */
export interface SelectOption<Id extends string = string> {
  readonly id: Id;
  readonly label: string;
}

/** Stands for no property. */
export const noneOption: SelectOption = { id: '', label: 'None' };

/** The options of a table of labels, in its order. */
export function labelledOptions(labels: Readonly<Record<string, string>>): SelectOption[] {
  return Object.entries(labels).map(([id, label]) => ({ id, label }));
}

/** Options that read as they are stored. */
export function plainOptions(values: readonly string[]): SelectOption[] {
  return values.map((id) => ({ id, label: id }));
}

/** The stored value as one more option, where it isn't offered: a select must be able to show what the file says. */
export function unlistedOption(options: readonly SelectOption[], value: string | null | undefined): SelectOption[] {
  return value && !options.some(({ id }) => id === value) ? plainOptions([value]) : [];
}

/** The options, behind the stored value where that isn't among them. */
export function withCurrent(options: readonly SelectOption[], value: string | null): SelectOption[] {
  return [...unlistedOption(options, value), ...options];
}
