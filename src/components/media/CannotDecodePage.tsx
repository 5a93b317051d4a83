/*
 * Tells why a file isn't shown, in one of two ways: a file known to be gone gets a plain notice,
 * any other gets a button that passes its absolute path on to the system.
 */
import { absolutePath, openWith } from '../../bridge/services/files';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { TextButton } from '../../shared/controls/TextButton';
import { baseName } from '../../shared/pathParts';
import { isGone } from '../../state/files/RenameDetector';

/** Stands in place of a file that the web view can't show, and hands it to another app. */
export function CannotDecodePage({ path }: { readonly path: string }) {
  const open = () => {
    const absolute = absolutePath(path);
    // Without an absolute path there is nothing to hand over, and the click does nothing.
    if (absolute !== null) openWith(absolute);
  };
  // Asked first, since a missing file fails to load as well, and offering to open it would lead
  // nowhere.
  if (isGone(path)) {
    return <NoticeBlock icon="file-x" title={`${baseName(path)} is gone`} body="It was renamed, moved or deleted." />;
  }
  return (
    <NoticeBlock
      icon="file-x"
      title={`${baseName(path)} could not be opened`}
      body="The file is there, but this window cannot decode it. It will still open in the app your system uses for it."
      actions={<TextButton label="Reveal in Finder" mods="mod-secondary" onClick={open} />}
    />
  );
}
