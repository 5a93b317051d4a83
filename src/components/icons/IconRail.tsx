/*
 * Lists the icon families as tabs with their counts, and for the vault adds rows to upload a
 * picture or to crop the present one. The rail holds no state: the owner passes the family in and
 * hears of a click through `onFamily`. The picture rows leave the picker and start their own
 * action instead.
 */
import { Icon } from '../../shared/icons/Icon';
import { iconCounts } from '../../shared/icons/iconCatalogue';
import { iconFamilies, iconFamilyAll } from '../../shared/icons/iconFamilies';
import { iconImageFile } from '../../shared/icons/iconValue';
import { closeIconPicker } from '../../state/explorer/iconPicker';
import { iconOf } from '../../state/explorer/layoutEntries';
import { recropVaultIcon, uploadVaultIcon } from '../../state/explorer/vaultIcon';

/**
 * The entry for all has the same shape as a family, so that one loop draws both.
 */
const tabs = [{ id: iconFamilyAll, label: 'All' }, ...iconFamilies];

/** How many icons a family offers, or all of them together. */
export function familyCount(family: string): number {
  // Calls itself once for each family. This ends because no family in the list may have the id
  // that stands for all.
  if (family === iconFamilyAll) return iconFamilies.reduce((sum, { id }) => sum + familyCount(id), 0);
  // A family without a count shows 0.
  return iconCounts()[family] ?? 0;
}

interface IconRailProps {
  readonly family: string;
  readonly onFamily: (family: string) => void;
  /** Only the vault can have a picture as its icon. */
  readonly forVault: boolean;
}

/** Where icons come from: the families, and a picture of one's own. */
export function IconRail({ family, onFamily, forVault }: IconRailProps) {
  // The crop row needs more than `forVault`: it appears only while the vault's icon is a picture.
  return (
    <div class="orvu-icon-rail" role="tablist" aria-label="Icon families">
      {tabs.map(({ id, label }) => (
        <button
          key={id}
          type="button"
          role="tab"
          aria-selected={id === family}
          class={id === family ? 'orvu-list-row is-selected' : 'orvu-list-row'}
          onClick={() => onFamily(id)}
        >
          <span class="orvu-row-label">{label}</span>
          <span class="orvu-badge mod-count orvu-tnum">{familyCount(id)}</span>
        </button>
      ))}
      {forVault && (
        <>
          <div class="orvu-icon-rail-sep" />
          <PictureRow icon="image" label="Upload image…" run={uploadVaultIcon} />
          {iconImageFile(iconOf('')) && <PictureRow icon="crop" label="Adjust crop…" run={recropVaultIcon} />}
        </>
      )}
    </div>
  );
}

function PictureRow({
  icon,
  label,
  run,
}: {
  readonly icon: string;
  readonly label: string;
  /**
   * What it returns is ignored, so an async function fits too.
   */
  readonly run: () => unknown;
}) {
  const onClick = () => {
    // The picker goes first, so that it is no longer asked for when the action begins.
    closeIconPicker();
    run();
  };
  return (
    <button type="button" class="orvu-list-row" onClick={onClick}>
      <Icon name={icon} />
      <span class="orvu-row-label">{label}</span>
    </button>
  );
}
