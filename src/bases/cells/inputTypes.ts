/** The `type` of an input, to be spread on it: Preact's types take each of these, but not a union of them. */
export const inputTypes = { date: { type: 'date' }, number: { type: 'number' }, text: { type: 'text' } } as const;
