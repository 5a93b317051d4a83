import { useEffect } from 'preact/hooks';
import { closeFromOutside } from '../closeFromOutside';
import { Menu } from './Menu';
import { closeMenu, currentMenu, menuOpen, refreshMenu } from './menuState';

/** Draws the open menu and closes it when a person turns to something else. */
export function MenuHost() {
  useEffect(() => closeFromOutside({ open: menuOpen, holds: isInMenu, close: closeMenu, refresh: refreshMenu }), []);
  const menu = currentMenu.value;
  if (!menu) return null;
  const { seq, x, y, align, build } = menu;
  return <Menu key={seq} entries={build()} x={x} y={y} depth={0} alignEnd={align === 'end'} onCloseSelf={closeMenu} />;
}

function isInMenu(target: Element): boolean {
  return target.closest('.orvu-menu') !== null;
}
