/**
 * What others have written, without the marks that turn the order of its letters around: a program can look like a document
 * by them. Names in Arabic or Hebrew need none.
 */
export function withoutDirectionMarks(text: string): string {
  return text.replace(/[\u202a-\u202e\u2066-\u2069]/g, '');
}
