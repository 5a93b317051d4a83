/*
 * Draws one card as a positioned box whose data attributes carry its kind, shape, border and
 * state. CanvasNode chooses what goes inside: the editor while this card's text is being edited,
 * the one-line title in the title band, or the full body. The full body first waits for its turn
 * from usePacedRevision, then goes to the component for a text, a file or a link.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { text } from '../../shared/recordRules';
import { openUrl } from '../../state/openUrl';
import { boxStyle, presentIf } from '../board/boxStyle';
import { colorAttrs } from '../boardColours';
import { linkClickMods } from '../cardLinks';
import { styleAttr } from '../document/readCanvas';
import type { BoardSession, ZoomBand } from '../session';
import { usePacedRevision } from './cardPacing';
import { cardSummary } from './cardSummary';
import { FileCardBody } from './FileCardBody';
import { LinkCardBody } from './LinkCardBody';
import { mountCardEditor } from './mountCardEditor';
import { TextCardBody } from './TextCardBody';

/** The editor of notes inside a text card. One run of editing is one undo step of the board. */
function CardTextEditor({ session, node }: { readonly session: BoardSession; readonly node: CanvasNodeRecord }) {
  const body = useRef<HTMLDivElement>(null);
  // What mountCardEditor answers is the cleanup, so the editing ends when this component goes. The
  // effect depends on the id and not on the record: typing writes into the store, and a dependency
  // on the record could tear the editor down in the middle of a word.
  useLayoutEffect(
    () => (body.current ? mountCardEditor(session, node.id, body.current) : undefined),
    [session, node.id],
  );
  return <div ref={body} class="orvu-canvas-card-body orvu-canvas-card-editor" data-canvas-interactive="" />;
}

interface CardBodyProps {
  readonly session: BoardSession;
  readonly node: CanvasNodeRecord;
  readonly selected: boolean;
}

interface CanvasNodeProps extends CardBodyProps {
  readonly band: ZoomBand;
  /** Whether it glows because it was changed outside. */
  readonly review: boolean;
}

function cardTitle(node: CanvasNodeRecord) {
  return <div class="orvu-canvas-card-title">{cardSummary(node)}</div>;
}

/** The title stands in until it is the card's turn. */
function CardBody({ session, node, selected }: CardBodyProps) {
  // Null only before the first turn. Later the last granted revision stays, so a card that waits
  // again keeps its old body instead of falling back to the title.
  const revision = usePacedRevision(node);
  if (revision === null) return cardTitle(node);
  if (node.type === 'text') return <TextCardBody node={node} path={session.path} revision={revision} />;
  if (node.type === 'file')
    return <FileCardBody session={session} node={node} selected={selected} revision={revision} />;
  // Reached by whatever is neither text nor file. Without a string as its url the card stays
  // empty.
  return typeof node.url === 'string' ? <LinkCardBody url={node.url} /> : null;
}

/**
 * A plain click opens nothing here: it takes a double click, or a click with the platform's
 * shortcut key held, which the `true` passes on.
 */
function linkHandlers(url: string) {
  return {
    onDblClick: () => openUrl(url),
    onClick: (event: MouseEvent) => {
      if (linkClickMods(event).mod) openUrl(url, true);
    },
  };
}

/** A text, file or link card. Since it reads a signal, it is rendered again only when that or a prop changes. */
export function CanvasNode({ session, node, band, selected, review }: CanvasNodeProps) {
  // The check of the type keeps the text editor off a file or link card, even if the session names
  // it as edited.
  const isEditing = session.editing.value === node.id && node.type === 'text';
  const { style, ...colour } = colorAttrs(node.color);
  // Empty for text and file cards too, so that they get no link handlers below.
  const url = node.type === 'link' ? text(node.url, '') : '';
  // The box is spread after the colour's style, so position and size win if both set a property.
  // Editing comes before the band: zooming out to titles doesn't close the editor.
  return (
    <div
      class="orvu-canvas-card"
      data-canvas-node={node.id}
      data-kind={node.type}
      data-shape={node.type === 'text' ? styleAttr(node, 'shape') : undefined}
      data-border={styleAttr(node, 'border')}
      data-align={styleAttr(node, 'textAlign')}
      data-selected={presentIf(selected)}
      data-editing={presentIf(isEditing)}
      data-review={presentIf(review)}
      {...colour}
      style={{ ...style, ...boxStyle(node) }}
      {...(url === '' ? null : linkHandlers(url))}
    >
      {isEditing && <CardTextEditor session={session} node={node} />}
      {!isEditing && band === 'title' && cardTitle(node)}
      {!isEditing && band === 'full' && <CardBody session={session} node={node} selected={selected} />}
    </div>
  );
}
