/*
 * Sets the overlay hosts side by side in a fragment, without an element around them. None is given
 * props, so what they show isn't decided here.
 */
import { FilePickerHost } from '../components/fileChooser/FileChooserDialog';
import { CropModalHost, IconPickerHost } from '../components/icons/iconHosts';
import { PeekHost } from '../components/peeks/PeekHost';
import { DialogHost } from '../shared/dialog/DialogHost';
import { MenuHost } from '../shared/menu/MenuHost';
import { PopoverHost } from '../shared/popover/Popover';
import { ToastHost } from '../shared/toast/ToastHost';
import { TaskDetailOverlay } from '../tasks/detail/TaskDetailOverlay';

/** Draws every overlay of the page; rendered once, into `#hosts`. */
export function OverlayHosts() {
  // Where stacking is equal, a later sibling is painted over an earlier one.
  return (
    <>
      <DialogHost />
      <FilePickerHost />
      <MenuHost />
      <PopoverHost />
      <TaskDetailOverlay />
      <ToastHost />
      <PeekHost />
      <IconPickerHost />
      <CropModalHost />
    </>
  );
}
