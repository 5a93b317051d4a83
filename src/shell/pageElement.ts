/** One of the two root elements of the page. Fails with a line for the host when the document isn't ours. */
export function requirePageElement(id: 'surface' | 'hosts'): HTMLElement {
  const element = document.getElementById(id);
  if (!element) throw new Error(`content.html has no #${id}`);
  return element;
}
