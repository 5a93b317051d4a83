import { render } from 'preact';
import { type BaseSourceOptions, BaseView } from '../BaseView';
import type { BaseSpec } from '../baseHost';

export { rewriteFence } from './rewriteFence';

/** Draws a base into an element. A second time, the view that stands there is brought up to date and keeps its state. */
export function mountBaseView(
  element: HTMLElement,
  spec: BaseSpec,
  thisPath: string | null,
  options: BaseSourceOptions = {},
): void {
  render(<BaseView spec={spec} thisPath={thisPath} diagnosticsOpen={false} {...options} />, element);
}

/** A base for a note or a board. `render(null, element)` ends it. */
export function createBaseElement(spec: BaseSpec, thisPath: string | null, options?: BaseSourceOptions): HTMLElement {
  const element = document.createElement('div');
  element.className = 'orvu-base-host';
  mountBaseView(element, spec, thisPath, options);
  return element;
}
