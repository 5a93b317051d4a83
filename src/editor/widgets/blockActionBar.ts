import type { EditorView } from '@codemirror/view';
import { copyToClipboard } from '../../shared/copyToClipboard';
import { newElement } from '../../shared/html/newElement';
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { deleteFence, duplicateFence, editFence } from '../diagrams/fenceEdits';
import { copyWidgetAsPng, svgWithInlineStyles, tableElementToTsv } from '../diagrams/svgCopies';
import { widgetClass } from '../preview/previewClasses';

/** What CodeMirror would take for its own: a press would move the caret, and a key would write. */
const eventsOfBar = ['pointerdown', 'mousedown', 'touchstart', 'click', 'keydown', 'keypress'];

/** What can be done with a drawn fence, in the corner of its widget. `source` is what stands between the fence's marks. */
export function blockActionBar(view: EditorView, source: string, widget: HTMLElement): HTMLElement {
  const bar = newElement('div', { className: widgetClass.fenceBar, role: 'group', ariaLabel: 'Block actions' });
  for (const event of eventsOfBar) bar.addEventListener(event, (happened) => happened.stopPropagation());
  bar.append(
    barButton('Edit', () => editFence(view, widget)),
    barButton('Copy', () => void copyToClipboard(svgWithInlineStyles(widget) ?? source)),
    moreButton(() => menuEntries(view, source, widget)),
  );
  return bar;
}

function barButton(label: string, run: () => void): HTMLButtonElement {
  const className = 'orvu-btn mod-sm mod-ghost';
  const button = newElement('button', { type: 'button', className, title: label }, label);
  // The focus stays where it is, and with it the on-screen keyboard.
  button.addEventListener('mousedown', (event) => event.preventDefault());
  button.addEventListener('click', run);
  return button;
}

function moreButton(entries: () => readonly MenuEntry[]): HTMLButtonElement {
  const more = barButton('⋯', () => openMenu(more, entries(), { align: 'end' }));
  more.ariaLabel = 'More actions';
  more.ariaHasPopup = 'menu';
  return more;
}

function menuEntries(view: EditorView, source: string, widget: HTMLElement): readonly MenuEntry[] {
  const copies: MenuEntry[] = [
    {
      label: 'Copy as PNG',
      icon: 'image',
      disabled: !widget.querySelector('svg'),
      run: () => void copyWidgetAsPng(widget),
    },
    {
      label: 'Copy data as TSV',
      icon: 'table',
      disabled: !widget.querySelector('table'),
      run: () => void copyToClipboard(tableElementToTsv(widget)),
    },
    { label: 'Copy source', icon: 'code', run: () => void copyToClipboard(source) },
  ];
  if (view.state.readOnly) return copies;
  return [
    ...copies,
    'sep',
    { label: 'Duplicate', icon: 'copy', run: () => duplicateFence(view, widget) },
    { label: 'Delete', icon: 'trash-2', danger: true, run: () => deleteFence(view, widget) },
  ];
}
