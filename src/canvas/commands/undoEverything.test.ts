/*
 * Runs random sequences of board commands and checks that undo and redo pass through exactly the
 * states the commands left behind. Each round selects some items, runs one command and records the
 * board and its neighbouring files if the document changed. Afterwards the whole history is walked
 * back to the start and then forward again, and both walks must match the record. The randomness
 * is seeded, so a failing run can be repeated from the seed in its test name.
 */
import { expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { board, card, edge, stroke } from '../../../tests/support/boardRecords';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { openTestSession } from '../../../tests/support/testSession';
import { vaultFilePaths } from '../../bridge/vaultTree';
import { dirName } from '../../shared/pathParts';
import { currentToast } from '../../shared/toast/toast';
import { copyBoardSelection } from '../clipboard/copy';
import { pasteIntoBoard, pasteText } from '../clipboard/paste';
import { canvasEdgeIndex, canvasNodeIndex, canvasStrokeIndex } from '../document/readCanvas';
import {
  alignSelection,
  distributeSelection,
  groupSelection,
  layoutSelection,
  tidySelection,
} from '../host/runBoardOps';
import type { BoardSession } from '../session';
import { addFileCards, addGroup, addTextCard } from './addCards';
import { convertCardToNote, encapsulateSelection } from './cardFiles';
import { addConnectedCard, addSiblingCard, cloneCard } from './connectedCards';
import { selectItems } from './editBoard';
import { moveLayer, pinLayer, toggleGroupCollapsed } from './layers';
import { setStartSlide } from './presentation';
import { pullLinks } from './pullLinks';
import { deleteSelection, duplicateSelection, nudgeSelection, ungroupSelection } from './selection';

/**
 * The third argument is the first selected card, or an empty string if there is none. Commands
 * that need neither it nor the random source leave them out.
 */
type Command = (session: BoardSession, random: SeededRandom, id: string) => unknown;

/**
 * One transfer object is shared by the events made below, so that what a copy command puts in it
 * is still there when a later paste command reads it.
 */
const clipboardData = new DataTransfer();
const clipboardEvent = () => new ClipboardEvent('copy', { clipboardData });
/**
 * Dividing by seven makes most coordinates fractional, such as 100 / 7 = 14.2857…, so that
 * rounding on the way through undo or redo would show up as a difference.
 */
const point = (random: SeededRandom) => ({ x: random.below(9000) / 7, y: random.below(9000) / 7 });
const direction = (random: SeededRandom) => random.pick(['up', 'down', 'left', 'right'] as const);

const commands: [Command, ...Command[]] = [
  (session, random) => addTextCard(session, point(random), { text: 'new', edit: false }),
  (session, random) => addFileCards(session, ['Hub.md', 'b.png'], point(random)),
  (session, random) => addGroup(session, point(random)),
  (session, random) => addConnectedCard(session, direction(random), { edit: false }),
  (session) => addSiblingCard(session, { edit: false }),
  (session, random) => cloneCard(session, direction(random)),
  (session, random) => nudgeSelection(session, random.below(40) - 20, 1),
  (session) => duplicateSelection(session),
  deleteSelection,
  groupSelection,
  ungroupSelection,
  tidySelection,
  encapsulateSelection,
  (session, random) => alignSelection(session, random.pick(['left', 'center_x', 'bottom'] as const)),
  (session, random) => distributeSelection(session, random.pick(['x', 'y'] as const)),
  (session, random) => layoutSelection(session, random.pick(['tree', 'layered', 'grid'] as const)),
  (session, random, id) => moveLayer(session, [id], random.pick(['front', 'forward', 'backward', 'back'] as const)),
  (session, random, id) => pinLayer(session, [id], random.below(3) > 0),
  (session, _, id) => toggleGroupCollapsed(session, id),
  (session, random, id) => setStartSlide(session, random.pick([id, null])),
  (session, random, id) => pullLinks(session, id, random.pick(['in', 'out'] as const)),
  (session, _, id) => convertCardToNote(session, id),
  (session, random) => copyBoardSelection(session, clipboardEvent(), random.below(2) === 0),
  (session) => pasteIntoBoard(session, clipboardEvent()),
  (session, random) =>
    pasteText(session, random.pick(['words', 'https://example.org', 'graph LR\nA-->B-->A']), point(random)),
];

/** Records that no command may stumble over or lose. */
const oddRecords = [null, { id: 'future', type: 'hologram' }];

function selectSome(session: BoardSession, random: SeededRandom): string {
  const doc = session.store.doc.peek();
  const some = (index: ReadonlyMap<string, unknown>, count: number) => {
    // The odd record has an id and could turn up in the node index, but it is to be kept by the
    // commands, not selected and deleted by them.
    const ids = [...index.keys()].filter((id) => id !== 'future');
    // Picks may repeat, so the selection can be smaller than `count`. With no ids left the lookup
    // gives undefined, which becomes an empty array that `flat` removes.
    return Array.from({ length: count }, () => ids[random.below(ids.length)] ?? []).flat();
  };
  // The repeated 1 makes a single card the choice in half of the rounds.
  const nodes = some(canvasNodeIndex(doc), random.pick([1, 1, 2, 4]));
  const [edges, strokes] = [canvasEdgeIndex(doc), canvasStrokeIndex(doc)].map((index) => some(index, random.below(2)));
  selectItems(session, { nodes, edges, strokes });
  return nodes[0] ?? '';
}

test.each(Array.from({ length: 30 }, (_, seed) => seed))(
  'random commands are undone and redone one by one (%i)',
  (seed) => {
    host.files.write('Hub.md', '[[Spoke]]');
    host.files.write('Spoke.md', '[[Hub]]');
    const cards = [
      card('g', { type: 'group', x: -20, y: -20, width: 400, height: 200 }),
      card('a', { text: 'Pears', own: [1] }),
      card('b', { type: 'file', file: 'Hub.md', x: 200.5 }),
      card('c', { y: 400, isStartNode: true }),
    ];
    const start = board(cards, [edge('a', 'b'), edge('b', 'c', { toSide: 'top' })], [stroke('s', { x: 30, y: 30 })]);
    // The JSON round trip gives the session its own copy, so the `oddRecords` compared at the end
    // are not the objects that the commands worked on.
    const session = openTestSession(JSON.parse(JSON.stringify({ ...start, nodes: [...cards, ...oddRecords] })));
    const { store } = session;
    // Spreads the generator's seeds apart: test 0 starts from 1, test 1 from 7920.
    const random = new SeededRandom(seed * 7919 + 1);
    // Only files in the board's own folder count. They belong to the state because some commands
    // create files, and undo has to account for those as well.
    const files = () => vaultFilePaths.value.filter((path) => dirName(path) === dirName(session.path));
    const state = () => JSON.stringify([store.doc.peek(), files()]);

    const states = [state()];
    for (let count = 0; count < 50; count++) {
      const before = store.doc.peek();
      random.pick(commands)(session, random, selectSome(session, random));
      // Without this, two nudges in a row could merge into one undo step, and there would be more
      // recorded states than steps.
      store.endCoalesce();
      expect(currentToast.value?.tone).not.toBe('error');
      // Compares by identity: a command that was refused or had nothing to do leaves the same
      // document object and must add no undo step.
      if (store.doc.peek() !== before) states.push(state());
    }
    expect(store.doc.peek().nodes).toEqual(expect.arrayContaining(oddRecords));

    // Records the current state before the first step, so three steps give four states. A step
    // that answers null ends the walk.
    const walk = (step: () => string | null) => {
      const seen = [state()];
      while (step() !== null) seen.push(state());
      return seen;
    };
    // The order matters: redo can only retrace the full list once undo has gone back to the start.
    expect(walk(() => store.undo())).toEqual(states.toReversed());
    expect(walk(() => store.redo())).toEqual(states);
  },
);
