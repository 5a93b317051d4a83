/*
 * Puts one switch above either the form that makes a link or the settings of the one that exists.
 * The shared list of links decides between them, so a link made or deleted elsewhere changes the
 * panel too.
 */
import { useLayoutEffect, useState } from 'preact/hooks';
import { runShareAction } from '../sharing/shareActions';
import { CreateLinkForm } from './CreateLinkForm';
import { LinkSettings } from './LinkSettings';
import { LinkSwitch } from './linkFields';
import { deleteWebLink, webLinkFor } from './webLinks';

/** The Web link tab: off, making a link, or the settings of the path's link. */
export function WebLinkPanel({ path }: { readonly path: string }) {
  const link = webLinkFor(path);
  const [isCreating, setCreating] = useState(false);
  const [isDeleting, setDeleting] = useState(false);
  // Without this, the form would open again when a link just made here is deleted from its
  // settings.
  useLayoutEffect(() => {
    if (link) setCreating(false);
  }, [link]);

  function toggle(isOn: boolean): void {
    setCreating(isOn);
    // Switching off before a link exists only closes the form.
    if (isOn || !link) return;
    // Shows the switch as off during the deletion; if that fails, the link is still listed and the
    // switch returns to on.
    setDeleting(true);
    runShareAction(() => deleteWebLink(link.id).finally(() => setDeleting(false)));
  }

  return (
    <div class="orvu-weblink">
      <LinkSwitch
        label="Share to web"
        checked={link ? !isDeleting : isCreating}
        disabled={isDeleting}
        onChange={toggle}
      />
      {link && <LinkSettings key={link.id} link={link} />}
      {!link && isCreating && <CreateLinkForm path={path} onCancel={() => setCreating(false)} />}
    </div>
  );
}
