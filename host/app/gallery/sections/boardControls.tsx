/*
 * Shows the controls of a board and its format panel without a board around them. Both samples
 * call the same hook, yet each gets a session and a store of its own, which live as long as the
 * sample is mounted. The controls read their state from the session, while the format panel is
 * also handed the items it formats.
 */
import { useLayoutEffect, useMemo } from 'preact/hooks';
import type { CanvasNodeRecord } from '../../../../src/bridge/records/boards';
import { BoardControls } from '../../../../src/canvas/controls/BoardControls';
import { FormatSections } from '../../../../src/canvas/format/CanvasFormatPanel';
import { type BoardSession, createBoardSession } from '../../../../src/canvas/session';
import { CanvasStore } from '../../../../src/canvas/store/CanvasStore';
import { StillScreen } from '../samples';
import type { GallerySection } from '../section';

const card: CanvasNodeRecord = { id: 'a', type: 'text', color: '4', x: 40, y: 80, width: 260, height: 60 };
const edge = { id: 'ab', fromNode: 'a', toNode: 'b', label: 'then' };

/** Of a board without a file: there is no host here. */
function useSampleSession(): BoardSession {
  // The empty dependency list keeps one session across renders; a new one each time would lose its
  // state and leave stores undisposed.
  const session = useMemo(() => {
    const path = 'Sample.canvas';
    const sample = createBoardSession({ leafId: null, store: new CanvasStore(path), mode: 'embed' });
    sample.mode.value = 'edit';
    sample.tool.value = 'pen';
    sample.search.value = { query: 'compost', index: 0 };
    return sample;
  }, []);
  // Unmounting releases the store that the memo made.
  useLayoutEffect(() => () => session.store.dispose(), [session]);
  return session;
}

function Controls() {
  return (
    <StillScreen height={280}>
      <div class="orvu-canvas">
        <BoardControls session={useSampleSession()} />
      </div>
    </StillScreen>
  );
}

/**
 * One card alone and one edge alone, since the selection decides which sections apply.
 */
function Format() {
  const session = useSampleSession();
  return (
    <>
      <FormatSections session={session} items={{ nodes: [card], edges: [], strokes: [] }} />
      <FormatSections session={session} items={{ nodes: [], edges: [edge], strokes: [] }} />
    </>
  );
}

export const boardControlSections: readonly GallerySection[] = [
  { title: 'Controls of a board', Samples: Controls },
  { title: 'Format of a card and of an edge', Samples: Format },
];
