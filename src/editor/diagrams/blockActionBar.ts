import type { EditorView } from '@codemirror/view';
import { widgetClass } from '../preview/previewClasses';

/** What can be done with a drawn fence, in the corner of its drawing. `source` is the fence's text without its marks. */
export function blockActionBar(_view: EditorView, _source: string, _widget: HTMLElement): HTMLElement {
  const bar = document.createElement('div');
  bar.className = widgetClass.fenceBar;
  bar.role = 'group';
  bar.ariaLabel = 'Block actions';
  return bar;
}
