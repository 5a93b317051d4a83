/*
 * Shows generated names in a scroller as high as the window: windowed, with only a slice of 50,000
 * rows in the document, or plain, with the first 1000. Both kinds draw a row with the same
 * function, so they differ in how many rows exist and not in what a row holds.
 */
import { render } from 'preact';
import { Icon } from '../../src/shared/icons/Icon';
import { useRowWindow } from '../../src/shared/windowedList/useRowWindow';

export type ListKind = keyof typeof lists;

declare global {
  var showLongList: (kind: ListKind) => void;
}

const names = Array.from({ length: 50_000 }, (_, index) => `Note ${index + 1} of a long list`);

const lists = { windowed: WindowedList, plain: PlainList };

function WindowedList() {
  const { root, slices } = useRowWindow([names.length], false);
  // While the hook gives no slice, these defaults draw neither rows nor pads.
  const { first = 0, count = 0, padTop = 0, padBottom = 0 } = slices[0] ?? {};
  return (
    <div ref={root}>
      <section data-orvu-win={0}>
        {padTop > 0 && <div data-orvu-win-pad style={{ height: `${padTop}px` }} />}
        {names.slice(first, first + count).map(row)}
        {padBottom > 0 && <div data-orvu-win-pad style={{ height: `${padBottom}px` }} />}
      </section>
    </div>
  );
}

/** As many as pass by while it is measured: with all of them, Chromium takes seconds for a frame. */
function PlainList() {
  return <section>{names.slice(0, 1000).map(row)}</section>;
}

function row(name: string) {
  return (
    <button key={name} type="button" class="orvu-list-row">
      <Icon name="file-text" />
      <span class="orvu-row-label">{name}</span>
    </button>
  );
}

globalThis.showLongList = (kind) => {
  const List = lists[kind];
  const scroller = document.createElement('main');
  scroller.style.cssText = 'height: 100vh; overflow-y: auto';
  // Each call starts with a fresh scroller, so no scroll position carries over.
  document.body.replaceChildren(scroller);
  render(<List />, scroller);
};
