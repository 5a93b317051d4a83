/*
 * Runs the side sheet in a real browser with its stylesheets, because the drag and the focus
 * depend on true layout. One test follows the sheet from opening through a drag to closing by
 * Escape.
 */
import '../../design/tokens.css';
import '../../design/sheets/components.css';
import './taskDetail.css';
import { render } from 'preact';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { SideSheet } from './SideSheet';

test('the sheet is dragged no wider than it may be, and Escape gives the focus back', async () => {
  document.body.innerHTML = '<button>Behind</button><div></div>';
  const root = document.body.lastElementChild ?? document.body;
  const behind = page.getByText('Behind');
  // Focused before the sheet is drawn, since the sheet remembers what has the focus as it opens.
  behind.element().focus();
  const widths: number[] = [];
  const head = (
    <h2 tabIndex={-1} data-orvu-focus>
      Head
    </h2>
  );
  const bounds = { width: 120, min: 100, max: 160 };
  // On a phone the sheet comes from below, and has no width of its own.
  await page.viewport(844, 600);
  render(
    <SideSheet
      label="Task"
      head={head}
      {...bounds}
      onWidth={(width) => widths.push(width)}
      onClose={() => render(null, root)}
    >
      Body
    </SideSheet>,
    root,
  );
  await expect.element(page.getByText('Head')).toHaveFocus();
  await userEvent.dragAndDrop(page.getByRole('separator'), behind);
  // The drag aims beyond the maximum of 160. A single entry also shows that the width is reported
  // once for the drag, not at each move.
  expect(widths).toEqual([160]);
  await userEvent.keyboard('{Escape}');
  await expect.element(behind).toHaveFocus();
});
