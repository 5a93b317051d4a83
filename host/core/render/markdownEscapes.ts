import { escapeHtml } from '../escapeHtml';

/** Source whose backslashes only keep punctuation from meaning something, as the text that is meant. */
export function withoutEscapes(source: string): string {
  return source.replace(/\\([!-/:-@[-`{-~])/g, '$1');
}

/** An address or a title for an attribute, with the entities that it was written with. */
export function attributeText(text: string): string {
  return escapeHtml(text).replace(/&amp;((?:#\d{1,7}|#x[\da-f]{1,6}|[a-z][a-z\d]{1,31});)/gi, '&$1');
}
