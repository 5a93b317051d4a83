/*
 * Draws the same groups through `useRowWindow` and in full, then compares them in a real layout.
 * `show` renders both and waits until they are equally high; `expectSameAt` scrolls both and
 * compares the items in sight. The numbers in the tests follow from the styles in `Group` and
 * `Items`: rows of 40 pixels with gaps of 7 have a pitch of 47, and a group's first row begins at
 * 5 + 30 + 7 = 42.
 */
import '../../design/sheets/layout.css';
import { type ComponentChildren, render } from 'preact';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { useRowWindow } from './useRowWindow';

/**
 * Every list stands on the page twice: windowed, and whole as Chromium lays it out. Wherever both are scrolled to,
 * they have to look the same.
 */
interface ListProps {
  readonly counts: readonly number[];
  /**
   * Left out, the hook is told that this is a list; any number, even 1, makes it a grid.
   */
  readonly columns?: number;
  readonly rowHeight?: number;
}

/** Groups and items of these lists are told apart by nothing but their places. */
const keyOf = String;

let renders = 0;

function Windowed({ counts, columns, rowHeight }: ListProps) {
  const { root, slices } = useRowWindow(counts, columns !== undefined);
  renders += 1;
  return (
    <div ref={root}>
      {slices.map(({ first, count, padTop, padBottom }, group) => (
        <Group key={keyOf(group)} group={group} columns={columns}>
          {padTop > 0 && <Pad height={padTop} />}
          <Items group={group} first={first} count={count} rowHeight={rowHeight} />
          {padBottom > 0 && <Pad height={padBottom} />}
        </Group>
      ))}
    </div>
  );
}

function Whole({ counts, columns, rowHeight }: ListProps) {
  return (
    <div>
      {counts.map((count, group) => (
        <Group key={keyOf(group)} group={group} columns={columns}>
          <Items group={group} first={0} count={count} rowHeight={rowHeight} />
        </Group>
      ))}
    </div>
  );
}

interface GroupProps extends Pick<ListProps, 'columns'> {
  readonly group: number;
  readonly children: ComponentChildren;
}

function Group({ group, columns = 1, children }: GroupProps) {
  return (
    <section
      data-orvu-win={group}
      style={`display: grid; gap: 7px; grid-template-columns: repeat(${columns}, 1fr); padding: 5px 0`}
    >
      <h2 data-orvu-win-lead style="grid-column: 1 / -1; height: 30px">
        {group}
      </h2>
      {children}
    </section>
  );
}

interface ItemsProps extends Pick<ListProps, 'rowHeight'> {
  readonly group: number;
  readonly first: number;
  readonly count: number;
}

/**
 * Keys count from the start of the group, not of the slice, so a row that stays in a moving slice
 * keeps its element.
 */
function Items({ group, first, count, rowHeight = 40 }: ItemsProps) {
  return Array.from({ length: count }, (_, index) => (
    <p key={keyOf(first + index)} style={`height: ${rowHeight}px`}>{`${group}/${first + index}`}</p>
  ));
}

/**
 * Spans all columns, so that the items after it begin a new row. The grid adds its own gap: for 10
 * rows the spacer is 10 * 47 - 7 = 463 high, and the gap brings it to 470.
 */
function Pad({ height }: { readonly height: number }) {
  return <div data-orvu-win-pad style={`grid-column: 1 / -1; height: ${height}px`} />;
}

const windowed = document.createElement('div');
const whole = document.createElement('div');

// Scroll anchoring is off, since the browser would otherwise shift `scrollTop` by itself when
// something above changes. Setting the whole style also undoes the sizes that a test gave the
// scrollers.
beforeEach(() => {
  renders = 0;
  for (const scroller of [windowed, whole]) {
    scroller.style.cssText = 'position: relative; width: 300px; height: 400px; overflow: auto; overflow-anchor: none';
  }
  document.body.replaceChildren(windowed, whole);
});

afterEach(() => {
  render(null, windowed);
  render(null, whole);
});

/**
 * The key keeps the list mounted when something is put above it, so a second call tests an update
 * and not a fresh start.
 */
async function show(list: ListProps, above: ComponentChildren = null) {
  render([above, <Windowed key="list" {...list} />], windowed);
  render([above, <Whole key="list" {...list} />], whole);
  await expect.poll(() => windowed.scrollHeight).toBe(whole.scrollHeight);
}

/** The items in sight, with the place of each. */
function inSight(scroller: HTMLElement): readonly string[] {
  const { top, bottom } = scroller.getBoundingClientRect();
  return [...scroller.querySelectorAll('p')].flatMap((item) => {
    // A box that merely touches an edge isn't in sight. Places are rounded, as rows of 44.25
    // pixels end between two pixels.
    const box = item.getBoundingClientRect();
    return box.bottom > top && box.top < bottom ? [`${item.textContent} at ${Math.round(box.top - top)}`] : [];
  });
}

async function expectSameAt(...offsets: readonly number[]) {
  for (const offset of offsets) {
    windowed.scrollTop = offset;
    whole.scrollTop = offset;
    // Rows are drawn some time after the scroll, hence the polling. The height is then checked at
    // once: spacers and rows must add up in every slice.
    await expect.poll(() => inSight(windowed), { message: `at ${offset}` }).toEqual(inSight(whole));
    expect(windowed.scrollHeight).toBe(whole.scrollHeight);
  }
}

// Where the first group has a single item, the first paint holds nothing else, so there is no
// second row to measure a pitch against. The offset 1e6 lies past every end, and the browser stops
// at the last row.
test.each<[string, ListProps]>([
  ['one long group', { counts: [3000] }],
  ['rows that end between two pixels', { counts: [3000], rowHeight: 44.25 }],
  ['many groups, some empty', { counts: Array.from({ length: 300 }, (_, group) => (group * 7) % 23) }],
  ['a single row', { counts: [1] }],
  ['nothing', { counts: [0, 0] }],
  ['a long group after one of a single row', { counts: [1, 2000] }],
  ['a grid', { counts: [3000], columns: 3 }],
  ['a grid whose first group does not fill a row', { counts: [1, 2, 2000, 5], columns: 3 }],
])('%s looks as if all of it were rendered', async (_, list) => {
  await show(list);
  await expectSameAt(0, 100, 1234, 9000, 5000, 1e6, 0);
  expect(windowed.querySelectorAll('p').length).toBeLessThan(100);
});

test('50,000 rows: the first paint is short, the height is right, and only new rows cause a render', async () => {
  render(<Windowed counts={[50_000]} />, windowed);
  // Checked before anything is awaited, while only the first paint is there.
  expect(windowed.querySelectorAll('p')).toHaveLength(32);
  const height = 5 + 30 + 50_000 * 47 + 5;
  await expect.poll(() => windowed.scrollHeight).toBe(height);

  const scrollTo = async (offset: number) => {
    // The offset must differ from the present one: without a movement there is no scroll event,
    // and this would wait forever. The frame after it leaves time for a render.
    windowed.scrollTop = offset;
    await new Promise((scrolled) => windowed.addEventListener('scroll', scrolled, { once: true }));
    await new Promise(requestAnimationFrame);
  };
  // Measured from the first row, the steps go from 47,005 to 47,019. The top edge stays in row
  // 1000 and the bottom edge, 400 further, in row 1008, so the slice stays the same.
  await scrollTo(42 + 47 * 1000 + 5);
  const before = renders;
  for (let step = 6; step < 20; step++) await scrollTo(42 + 47 * 1000 + step);
  expect(renders).toBe(before);

  await scrollTo(height);
  // The last row ends 5 pixels above the bottom, so it begins at 400 - 5 - 40 = 355.
  expect(inSight(windowed).at(-1)).toBe('0/49999 at 355');
  expect(windowed.scrollHeight).toBe(height);
});

test('more rows wait where the list is scrolled to than where it came from, and a trembling finger changes none', async () => {
  await show({ counts: [3000] });
  const waiting = () => {
    const { top, bottom } = windowed.getBoundingClientRect();
    const boxes = [...windowed.querySelectorAll('p')].map((row) => row.getBoundingClientRect());
    const above = boxes.filter((box) => box.bottom <= top).length;
    return { above, below: boxes.filter((box) => box.top >= bottom).length };
  };
  // The first row in view is floor((47,000 - 42) / 47) = 999, so 997 and 998 wait above; 1007 is
  // the last, and 1008 to 1013 wait below.
  await expectSameAt(47_000);
  await expect.poll(waiting).toEqual({ above: 2, below: 6 });
  const before = renders;
  // All three offsets show rows 999 to 1007, so nothing but a change of direction could alter the
  // slice.
  await expectSameAt(46_998, 47_000, 46_996);
  expect(renders).toBe(before);
  await expectSameAt(40_000);
  await expect.poll(waiting).toEqual({ above: 6, below: 2 });
});

test('what changes above, in or around a scrolled list leaves its place and its rows right', async () => {
  await show({ counts: [2000] });
  await expectSameAt(30_000);
  await show({ counts: [2000, 10] });
  expect(inSight(windowed)).toEqual(inSight(whole));
  await show({ counts: [2000, 10] }, <div key="picture" style="height: 2500px" />);
  // At 2400 the list begins within the view, below the picture. The row numbers come out negative
  // there and are held at 0.
  await expectSameAt(30_000, 2400);
  await show({ counts: [4] });
  await expectSameAt(0);
  await show({ counts: [900], columns: 4 });
  for (const scroller of [windowed, whole]) scroller.style.height = '700px';
  await expectSameAt(4000);
});

test('a grid that gets other columns measures them', async () => {
  await show({ counts: [900], columns: 4 });
  await expectSameAt(4000);
  await show({ counts: [900], columns: 2 });
  // The number of columns is fixed in the style, so a narrower scroller still has two.
  for (const scroller of [windowed, whole]) scroller.style.width = '200px';
  await expectSameAt(4000, 0, 1e6);
});

test('a list in a note scrolls with the note, also drawn small on a board', async () => {
  const editor = document.createElement('div');
  editor.className = 'cm-scroller';
  editor.style.overflow = 'auto';
  const board = document.createElement('div');
  board.style.cssText = 'scale: 0.5; transform-origin: 0 0';
  document.body.replaceChildren(board);
  board.append(windowed);
  windowed.append(editor);
  render([<div key="text" style="height: 3000px" />, <Windowed key="list" counts={[2000]} />], editor);
  windowed.scrollTop = 60_000;
  // `scrollTop` counts unscaled pixels, but measured boxes are half as large. Mixing the two would
  // draw the wrong rows; right ones put nine in sight.
  await expect.poll(() => inSight(windowed).length).toBeGreaterThan(8);
  render([<div key="text" style="height: 3000px" />, <Windowed key="list" counts={[1900]} />], editor);
  await expect.poll(() => inSight(windowed).length).toBeGreaterThan(8);
  render(null, editor);
});

test('a list that is put on the page later follows the scrolling of the page itself', async () => {
  const place = document.createElement('div');
  render(<Windowed counts={[2000]} />, place);
  document.body.replaceChildren(place);
  document.body.style.cssText = 'height: auto; overflow: visible';
  // Off the page nothing has a size. Once measured, 2000 rows take 2000 * 47 + 40 = 94,040 pixels.
  await expect.poll(() => place.offsetHeight).toBeGreaterThan(90_000);
  window.scrollTo(0, 47_000);
  await expect.poll(() => document.elementFromPoint(100, 100)?.textContent).toMatch(/^0\/100\d$/);
  render(null, place);
  document.body.style.cssText = '';
});
