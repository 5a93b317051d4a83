import type { RenderCalls } from '../../../src/bridge/records/rendering';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { NotePage } from './NotePage';

/** Notes as HTML. The page cuts sections out of it, and cleans it before it is shown. */
export function renderMethods({ vault, index }: HostContext): MethodTable {
  return {
    render: (path: string) => `<article class="orvu-note">${new NotePage(vault, index).note(path)}</article>`,
    renderText: (text: string, path = '') => new NotePage(vault, index).text(text, path) ?? '',
  } satisfies Answers<RenderCalls>;
}
