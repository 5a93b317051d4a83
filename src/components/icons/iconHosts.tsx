import { lazyDialog } from '../../shared/dialog/lazyDialog';
import { closeIconPicker, iconPickerTarget } from '../../state/explorer/iconPicker';
import { closeIconCrop, iconCropRequest } from '../../state/explorer/vaultIcon';

const IconBrowser = lazyDialog(async () => (await import('./IconBrowser')).IconBrowser, closeIconPicker);
const CropIconModal = lazyDialog(async () => (await import('./CropIconModal')).CropIconModal, closeIconCrop);

/** Draws the icon browser while `openIconPicker` wants it. */
export function IconPickerHost() {
  const path = iconPickerTarget.value;
  return path !== null && <IconBrowser key={path} path={path} />;
}

/** Draws the crop dialog while a crop is asked for. */
export function CropModalHost() {
  const request = iconCropRequest.value;
  return request && <CropIconModal key={request.file} file={request.file} initial={request.crop} />;
}
