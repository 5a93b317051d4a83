import { render } from 'preact';
import { SheetView, type SheetViewOptions } from './SheetView';

/** A new element that shows a sheet. Rendering null into it ends the view. */
export function mountSheetHost(path: string, options: SheetViewOptions = {}): HTMLElement {
  const host = document.createElement('div');
  host.className = 'orvu-sheet-host';
  render(<SheetView path={path} {...options} />, host);
  return host;
}
