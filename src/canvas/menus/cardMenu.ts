/*
 * Puts together the menu for the selected cards and groups out of four blocks: opening, style,
 * content and arrangement. The number of selected nodes and the read-only state decide which
 * blocks appear. Opening and content act on one id and so need a single node, while style and
 * arrangement need an editable board. Within a block, `shownEntries` drops the entries whose
 * condition came out false.
 */
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { copyToClipboard } from '../../shared/copyToClipboard';
import type { MenuEntry } from '../../shared/menu/menuState';
import { text } from '../../shared/recordRules';
import { chooseFile } from '../../state/fileChooser';
import { openUrl } from '../../state/openUrl';
import { linkTextTo } from '../../state/vault/linkTargets';
import { openAsk } from '../agent/askAgent';
import { openFileCard } from '../cardLinks';
import { cardFile } from '../cards/cardFile';
import { convertCardToNote, encapsulateSelection } from '../commands/cardFiles';
import { editBoard } from '../commands/editBoard';
import { moveLayer } from '../commands/layers';
import { setStartSlide } from '../commands/presentation';
import { pullLinks } from '../commands/pullLinks';
import { openOrEditItem } from '../commands/selection';
import { patchNodes } from '../document/editCanvas';
import { groupSelection } from '../host/runBoardOps';
import { isDrawingFile } from '../ink/drawingFile';
import { editDrawing } from '../ink/inkCommands';
import { selectedItems } from '../selectedItems';
import type { BoardSession } from '../session';
import { cardBorderOptions, cardShapeOptions } from '../styleOptions';
import { colourEntry, deleteEntries, shownEntries, styleMenu } from './styleMenus';

/**
 * A link card on an editable board gets both "Edit" and "Open", a file card just "Open". On a
 * read-only board a text card or a group gets nothing here.
 */
function openEntries(session: BoardSession, node: CanvasNodeRecord): MenuEntry[] {
  const { id, type } = node;
  // A url that is missing becomes the empty string, which hides "Open" below.
  const url = type === 'link' ? text(node.url, '') : '';
  const label = type === 'group' ? 'Rename group' : 'Edit';
  return shownEntries(
    type !== 'file' &&
      !session.readOnly.value && { label, icon: 'pencil', kbd: '↵', run: () => openOrEditItem(session, id) },
    type === 'file' && { label: 'Open', icon: 'external-link', run: () => openFileCard(node) },
    url !== '' && { label: 'Open', icon: 'external-link', run: () => openUrl(url) },
  );
}

function styleEntries(session: BoardSession, nodes: readonly CanvasNodeRecord[]): MenuEntry[] {
  // The caller has ruled out an empty list, so `every` can't hold for want of nodes. One group or
  // file card among the selected is enough to hide "Shape", while "Border" and the colour are
  // there for any mix.
  return shownEntries(
    'sep',
    colourEntry(session, 'nodes'),
    nodes.every(({ type }) => type === 'text') && {
      label: 'Shape',
      icon: 'square',
      items: styleMenu(session, 'nodes', 'shape', cardShapeOptions, 'Shape'),
    },
    {
      label: 'Border',
      icon: 'square-dashed',
      items: styleMenu(session, 'nodes', 'border', cardBorderOptions, 'Border'),
    },
    'sep',
  );
}

async function swapFile(session: BoardSession, id: string): Promise<void> {
  const file = await chooseFile('path');
  // A chooser that yields no file leaves the board untouched. The patch is made from the document
  // that `editBoard` hands over, not from one read before the wait. `subpath` is reset in the same
  // step because it pointed into the file being replaced.
  if (file) editBoard(session, 'Swap file', (doc) => patchNodes(doc, new Map([[id, { file, subpath: undefined }]])));
}

function contentEntries(session: BoardSession, node: CanvasNodeRecord): MenuEntry[] {
  const { id } = node;
  // Null on a read-only board, which switches off the entries that depend on the type. `file` is
  // then empty as well, so the two for pulling links vanish too, and "Copy link to card" remains.
  const type = session.readOnly.value ? null : node.type;
  const file = type === 'file' ? cardFile(node) : '';
  const isNote = /\.md$/i.test(file);
  // The link leads to the card through the board's own file: with the link text `Plan.canvas` and
  // the id `a1` it is `[[Plan.canvas#a1]]`. The full path steps in when there is no link text.
  const copyLink = () =>
    void copyToClipboard(`[[${linkTextTo(session.path, '', session.path) ?? session.path}#${id}]]`, 'Link copied');
  return shownEntries(
    type === 'text' && { label: 'Convert to file…', icon: 'file-plus', run: () => convertCardToNote(session, id) },
    type === 'file' && { label: 'Swap file…', icon: 'file-text', run: () => void swapFile(session, id) },
    isDrawingFile(file) && { label: 'Edit drawing', icon: 'pencil', run: () => editDrawing(session, id) },
    { label: 'Copy link to card', icon: 'link', run: copyLink },
    isNote && { label: 'Pull outgoing links', icon: 'arrow-right', run: () => pullLinks(session, id, 'out') },
    isNote && { label: 'Pull backlinks', icon: 'arrow-left', run: () => pullLinks(session, id, 'in') },
  );
}

/**
 * `ids` are the nodes that were selected when the menu was built, and layers and the start slide
 * work on them. Grouping, moving into a new canvas and deleting are handed just the session.
 */
function arrangeEntries(session: BoardSession, ids: readonly string[]): MenuEntry[] {
  return [
    'sep',
    { label: 'Bring to front', icon: 'bring-to-front', kbd: '}', run: () => moveLayer(session, ids, 'front') },
    { label: 'Send to back', icon: 'send-to-back', kbd: '{', run: () => moveLayer(session, ids, 'back') },
    { label: 'Group', icon: 'group', kbd: '⌘G', run: () => groupSelection(session) },
    ids.length > 1
      ? { label: 'Move into a new canvas', icon: 'workflow', run: () => encapsulateSelection(session) }
      : { label: 'Set as start slide', icon: 'play', run: () => setStartSlide(session, ids[0] ?? null) },
    ...deleteEntries(session),
  ];
}

/** The menu of the selected cards; empty without any. */
export function cardMenu(session: BoardSession): MenuEntry[] {
  const { nodes } = selectedItems(session.store);
  if (nodes.length === 0) return [];
  // Undefined for several nodes, which leaves out the blocks that work on one id.
  const single = nodes.length === 1 ? nodes[0] : undefined;
  const isEditable = !session.readOnly.value;
  const ids = nodes.map(({ id }) => id);
  // With three cards on a read-only board, "Ask agent…" is all that is left.
  return [
    ...(single ? openEntries(session, single) : []),
    ...(isEditable ? styleEntries(session, nodes) : []),
    ...(single ? contentEntries(session, single) : []),
    { label: 'Ask agent…', icon: 'message-square-plus', kbd: '⌘K', run: () => openAsk(session) },
    ...(isEditable ? arrangeEntries(session, ids) : []),
  ];
}
