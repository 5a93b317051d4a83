/*
 * Stacks the layers of a board in one element that the camera moves as a whole. Groups come first,
 * then edges, cards, ink, the overlay and the label editor, and this order in the markup decides
 * what is drawn over what. The group and card layers read the selection, the glow and their nodes
 * from the session themselves, so such a change renders those layers without needing `BoardWorld`
 * to render.
 */
import { useLayoutEffect, useMemo, useRef } from 'preact/hooks';
import { CanvasNode } from '../cards/CanvasNode';
import { CardGroup } from '../cards/CardGroup';
import { CardPacer, CardPacerContext } from '../cards/cardPacing';
import { EdgeLayer, PortalEdgeLayer } from '../edges/EdgeLayer';
import { CanvasInk } from '../ink/CanvasInk';
import type { BoardSession } from '../session';
import { BoardOverlay } from './BoardHandles';
import { CanvasLabelEditor } from './CanvasLabelEditor';
import { followCamera } from './followCamera';

interface LayerProps {
  readonly session: BoardSession;
}

function GroupLayer({ session }: LayerProps) {
  const selected = session.store.selection.value.nodes;
  const glowing = session.glow.value;
  // A group without an entry hides nothing and is given 0.
  const { counts } = session.scene.collapse.value;
  const readOnly = session.readOnly.value;
  return (
    <div class="orvu-canvas-groups">
      {session.scene.groups.value.map((node) => (
        <CardGroup
          key={node.id}
          session={session}
          node={node}
          selected={selected.has(node.id)}
          review={glowing.has(node.id)}
          hidden={counts.get(node.id) ?? 0}
          readOnly={readOnly}
        />
      ))}
    </div>
  );
}

function NodeLayer({ session }: LayerProps) {
  const selected = session.store.selection.value.nodes;
  const glowing = session.glow.value;
  // Read once here and handed to each card, so all cards of one render agree on the band.
  const band = session.band.value;
  return (
    <div class="orvu-canvas-nodes">
      {session.scene.nodes.value.map((node) => (
        <CanvasNode
          key={node.id}
          session={session}
          node={node}
          band={band}
          selected={selected.has(node.id)}
          review={glowing.has(node.id)}
        />
      ))}
    </div>
  );
}

/** All that lies on the board, back to front, under the camera's one transform. */
export function BoardWorld({ session }: LayerProps) {
  const world = useRef<HTMLDivElement>(null);
  // One pacer for each session. It must stay the same object between renders, because the cards
  // get it through the context and the camera effect below depends on it.
  const pacer = useMemo(() => new CardPacer(session), [session]);
  useLayoutEffect(
    () => (world.current ? followCamera(session, world.current, pacer.isMoving) : undefined),
    [session, pacer],
  );
  return (
    <div ref={world} class="orvu-canvas-world">
      <GroupLayer session={session} />
      <EdgeLayer session={session} />
      <PortalEdgeLayer session={session} />
      <CardPacerContext.Provider value={pacer}>
        <NodeLayer session={session} />
      </CardPacerContext.Provider>
      <CanvasInk session={session} />
      <BoardOverlay session={session} />
      <CanvasLabelEditor session={session} />
    </div>
  );
}
