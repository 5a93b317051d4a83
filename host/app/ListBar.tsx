/*
 * Draws the head of a tab from its props alone and keeps no state. `TargetList` hands its own bar
 * props on to it. A press on the round button passes that button's element to `create.run`, and
 * without `create` no such button is drawn.
 */
import type { ComponentChildren } from 'preact';
import { Icon } from '../../src/shared/icons/Icon';
import { MoreButton } from './MoreButton';
import { SnapshotIcon } from './SnapshotIcon';

export interface ListBarProps {
  readonly title: string;
  /**
   * Looked up among the snapshot's icons first; without an svg there, `Icon` gets it as a name.
   */
  readonly icon: string;
  /** What the tab's round button makes. */
  readonly create?: { readonly label: string; readonly run: (button: Element) => void } | undefined;
  /** Stands on a line of its own, below the title. */
  readonly children?: ComponentChildren;
}

/** The head of a tab. */
export function ListBar({ title, icon, create, children }: ListBarProps) {
  return (
    <header class="orvu-bar phone-list-bar">
      <SnapshotIcon value={icon} />
      <h1 class="orvu-page-title">{title}</h1>
      <div class="orvu-spacer" />
      <MoreButton />
      {create && (
        <button
          type="button"
          class="orvu-btn mod-primary mod-icon mod-sm"
          aria-label={create.label}
          title={create.label}
          onClick={({ currentTarget }) => create.run(currentTarget)}
        >
          <Icon name="plus" />
        </button>
      )}
      {children}
    </header>
  );
}
