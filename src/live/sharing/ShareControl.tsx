import { Icon } from '../../shared/icons/Icon';
import { openSharePopover } from './SharePopover';

/** The Share button of a page's header. `openShareFor` finds it by its class and path. */
export function ShareControl({ path }: { readonly path: string }) {
  return (
    <button
      type="button"
      class="orvu-btn mod-sm mod-ghost orvu-note-share"
      data-path={path}
      aria-haspopup="dialog"
      onClick={(event) => openSharePopover(path, event.currentTarget)}
    >
      <Icon name="users" />
      Share
    </button>
  );
}
