/*
 * Chooses which formatting sections to show for the current selection. A table pairs each section
 * with a condition on the selected items, and the rendering walks that table in order, handing
 * every section that passes the same props. The outer component only supplies the active session
 * and selection, or a notice when either is absent.
 */
import type { ComponentType } from 'preact';
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { activeCanvasSelection, activeCanvasSession } from '../activeBoard';
import type { SelectedItems } from '../selectedItems';
import type { BoardSession } from '../session';
import { AgentSection, CanvasSection } from './boardSection';
import { BorderSection, FileSection, GroupSection, LinkSection, ShapeTextSections } from './cardSections';
import { EdgeSections } from './edgeSections';
import { ColourSection } from './formatControls';
import { formatEdit, type SectionProps } from './formatEdit';
import { InkSection } from './inkSection';
import { ArrangeSection, LayerSection, PositionSection } from './placeSections';

type Condition = (items: SelectedItems) => boolean;

/**
 * Conditions compare against this total, so a new kind of selectable item has to be added here as
 * well, or mixed selections would pass as uniform.
 */
const count = ({ nodes, edges, strokes }: SelectedItems) => nodes.length + edges.length + strokes.length;
const anything: Condition = (items) => count(items) > 0;

/**
 * Holds when the whole selection is of one kind: two nodes and an edge give 2 against 3 and fail.
 * The check for emptiness is needed because 0 would equal 0 with nothing selected.
 */
function only(kind: keyof SelectedItems): Condition {
  return (items) => anything(items) && items[kind].length === count(items);
}

function single(type: CanvasNodeRecord['type']): Condition {
  // A single selected edge or stroke also counts as 1, but then there is no first node and the
  // type cannot match.
  return (items) => count(items) === 1 && items.nodes[0]?.type === type;
}

/** In their order, each with when it is shown. */
const sections: Readonly<Record<string, readonly [ComponentType<SectionProps>, Condition]>> = {
  canvas: [CanvasSection, (items) => !anything(items)],
  colour: [ColourSection, anything],
  border: [BorderSection, only('nodes')],
  text: [ShapeTextSections, (items) => only('nodes')(items) && items.nodes.every(({ type }) => type === 'text')],
  file: [FileSection, single('file')],
  link: [LinkSection, single('link')],
  group: [GroupSection, single('group')],
  edges: [EdgeSections, only('edges')],
  ink: [InkSection, only('strokes')],
  layer: [LayerSection, ({ nodes }) => nodes.length > 0],
  arrange: [ArrangeSection, ({ nodes }) => nodes.length > 1],
  position: [PositionSection, only('nodes')],
  agent: [AgentSection, anything],
};

/** The sections that fit these items. */
export function FormatSections({ session, items }: { readonly session: BoardSession; readonly items: SelectedItems }) {
  const { nodes, edges, strokes } = items;
  const props = { session, nodes, edges, strokes, edit: formatEdit(session) };
  // Keyed, so that what is being typed for one card never reaches the next.
  const ids = [...nodes, ...edges, ...strokes].map(({ id }) => id).join();
  // The key is built from ids alone, so editing a card's fields keeps the controls mounted, and
  // only a different selection or order replaces them. Disabling the fieldset disables the form
  // controls inside it for a read-only board.
  return (
    <fieldset key={ids} class="orvu-canvas-format" disabled={session.readOnly.value}>
      {Object.entries(sections).map(
        ([name, [Section, isShown]]) => isShown(items) && <Section key={name} {...props} />,
      )}
    </fieldset>
  );
}

/** Formats what is selected on the board in front; without a selection it has the boards' settings. */
export function CanvasFormatPanel() {
  // An empty selection is still an object, so it passes the check below and leads to the canvas
  // section, not to the notice.
  const session = activeCanvasSession.value;
  const items = activeCanvasSelection.value;
  if (session && items) return <FormatSections session={session} items={items} />;
  return <NoticeBlock icon="workflow" title="No canvas in front" body="Open a board to format it." />;
}
