/**
 * The ancestor that an element scrolls in, or the document's root. CodeMirror's own scroller doesn't count: what
 * stands in a note scrolls with the note.
 */
export function scrollParent(element: Element): HTMLElement {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const { overflowY } = getComputedStyle(parent);
    if ((overflowY === 'auto' || overflowY === 'scroll') && !parent.classList.contains('cm-scroller')) return parent;
  }
  return document.documentElement;
}
