/** Screens and members of `orvuContent` that need the text editor, which is most of the page's script. */
type EditorScript = typeof import('./textScreens');

let loaded: EditorScript | null = null;

export async function loadEditorScript(): Promise<EditorScript> {
  loaded = await import('./textScreens');
  return loaded;
}

/** Null until the first text was about to open. */
export function editorScript(): EditorScript | null {
  return loaded;
}
