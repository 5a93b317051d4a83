/*
 * Starts the gallery as a page of its own: the samples go into one element, the hosts of dialogs,
 * menus, popovers and toasts into another. Every image address that icons ask for is answered with
 * the same drawing.
 */
import { render } from 'preact';
import { DialogHost } from '../../../src/shared/dialog/DialogHost';
import { provideIconFiles } from '../../../src/shared/icons/iconCatalogue';
import { MenuHost } from '../../../src/shared/menu/MenuHost';
import { PopoverHost } from '../../../src/shared/popover/Popover';
import { ToastHost } from '../../../src/shared/toast/ToastHost';
import { readBundleFile } from '../readBundleFile';
import { Gallery } from './Gallery';
import { hills } from './pictures';

provideIconFiles({ readText: readBundleFile, imageUrl: () => hills });

function Overlays() {
  return (
    <>
      <DialogHost />
      <MenuHost />
      <PopoverHost />
      <ToastHost />
    </>
  );
}

const surface = document.getElementById('surface');
const hosts = document.getElementById('hosts');
// Without both elements nothing is rendered.
if (surface && hosts) {
  render(<Gallery />, surface);
  render(<Overlays />, hosts);
}
