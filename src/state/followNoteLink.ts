import { linkTargetPath } from '../shared/text/linkText';
import { toast } from '../shared/toast/toast';
import { queueCanvasFocusFromLink } from './boardFocus';
import { openFile } from './navigate';
import { openUrl } from './openUrl';
import { resolveLinkTarget } from './vault/linkTargets';

/** How a link of a note is followed. */
export interface LinkNavigation {
  /** The target doesn't exist yet. */
  readonly create: boolean;
  /** The target is a web address. */
  readonly external: boolean;
  /** Keys that were held. */
  readonly mods: { readonly mod: boolean; readonly alt: boolean; readonly shift: boolean };
}

/** Opens what a link of a note names. */
export function followNoteLink(target: string, { create, external }: LinkNavigation): void {
  if (external) {
    openUrl(target);
    return;
  }
  const path = resolveLinkTarget(target) ?? linkTargetPath(target);
  if (create) {
    toast(`${path} does not exist yet`);
    return;
  }
  queueCanvasFocusFromLink(target, path);
  openFile(path);
}
