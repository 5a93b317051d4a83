/** The shapes of a text card. The default is not stored. */
export const cardShapeOptions: readonly { readonly label: string; readonly value: string | undefined }[] = [
  { label: 'Rectangle', value: undefined },
  { label: 'Pill', value: 'pill' },
  { label: 'Diamond', value: 'diamond' },
  { label: 'Parallelogram', value: 'parallelogram' },
  { label: 'Circle', value: 'circle' },
  { label: 'Predefined process', value: 'predefined-process' },
  { label: 'Document', value: 'document' },
  { label: 'Database', value: 'database' },
];
