/*
 * Draws one menu item as a button with its label and, where the item has them, icon, shortcut
 * hint, check mark and submenu arrow. It keeps no state: clicks, pointer moves and focus go back
 * through the callbacks with the item's index.
 */
import { Icon } from '../icons/Icon';
import { isPhone } from '../isPhone';
import type { MenuItem } from './menuState';

interface MenuItemButtonProps {
  readonly item: MenuItem;
  /**
   * Goes out as `data-index`, by which `useMenuLevel` finds the button again to scroll to it or
   * open a submenu beside it.
   */
  readonly index: number;
  readonly id: string;
  readonly isCursor: boolean;
  /** Its submenu is open. */
  readonly isExpanded: boolean;
  /**
   * Comes for a disabled item too, which is only marked with `aria-disabled`; `activate` in
   * `useMenuLevel` ignores it.
   */
  readonly onPress: (index: number, event: MouseEvent) => void;
  /** A mouse or pen came over it. A finger that touches it is about to press it. */
  readonly onPoint: (index: number) => void;
  readonly onFocus: (index: number) => void;
}

export function MenuItemButton(props: MenuItemButtonProps) {
  const { item, index, id, isCursor, isExpanded, onPress, onPoint, onFocus } = props;
  const { label, icon, kbd, checked, danger, disabled, items } = item;
  // False still counts: the item keeps a checkable role and a check icon without `is-on`.
  const isCheckable = checked !== undefined;
  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: a checkable item has a role that supports it
    <button
      type="button"
      id={id}
      data-index={index}
      class={`orvu-menu-item${danger ? ' mod-danger' : ''}${isCursor ? ' is-cursor' : ''}`}
      role={roleOf(item)}
      aria-checked={isCheckable ? checked : undefined}
      aria-disabled={disabled ? true : undefined}
      aria-haspopup={items ? 'menu' : undefined}
      aria-expanded={items ? isExpanded : undefined}
      onClick={(event) => onPress(index, event)}
      onPointerMove={(event) => event.pointerType !== 'touch' && onPoint(index)}
      onFocus={() => onFocus(index)}
    >
      {icon && <Icon name={icon} />}
      <span dir="auto">{label}</span>
      {kbd && !isPhone() && <kbd class="orvu-kbd">{kbd}</kbd>}
      {isCheckable && <Icon name="check" class={`orvu-menu-check${checked ? ' is-on' : ''}`} />}
      {items && <Icon name="chevron-right" class="orvu-menu-arrow" />}
    </button>
  );
}

function roleOf({ checked, radio }: MenuItem) {
  if (checked === undefined) return 'menuitem';
  return radio ? 'menuitemradio' : 'menuitemcheckbox';
}
