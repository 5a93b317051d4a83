import { registerAppLink } from '../state/appLinks';
import { superviseMailRunner } from './mailRunner';
import { startMailState } from './mailState';
import { openMailLink } from './routes';

/** Called once by the start-up list, when the vault is known. */
export function startMail(): void {
  startMailState();
  registerAppLink('orvu://mail/', openMailLink);
  superviseMailRunner();
}
