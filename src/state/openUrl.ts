import { openExternal } from '../bridge/services/files';
import { mayOpenAddress } from '../shared/text/webAddress';
import { toastError } from '../shared/toast/toast';
import { openFile } from './navigate';
import { preferences } from './settings/preferences';

/** Opens a web address: in the app when the preference says so, else outside. Nothing else opens one. */
export function openUrl(address: string, forceOutside = false): void {
  if (!mayOpenAddress(address)) {
    toastError('This address can’t be opened');
    return;
  }
  if (forceOutside || !preferences.peek().webPanes) openExternal(address);
  else openFile(address, { kind: 'web' });
}
