import { openTarget } from './navigate';

/** Opens a terminal on the desktop. The phone has none, and its host is asked for nothing. */
export function openTerminal(_options: { readonly dir?: string; readonly harness?: string } = {}): null {
  return openTarget('terminal', null, 'Terminal');
}
