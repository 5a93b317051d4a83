/** What the system's keyboard is told about a note: attributes for `EditorView.contentAttributes`. */
export function editorTypingAttributes(spellcheck: boolean): Record<string, string> {
  return {
    spellcheck: String(spellcheck),
    autocorrect: spellcheck ? 'on' : 'off',
    autocapitalize: 'sentences',
  };
}
