/*
 * Resizes one card on a small board and compares the rectangle and guides, while sides, settings,
 * zoom and Space vary by row.
 */
import { expect, test } from 'vitest';
import { board, card } from '../../../tests/support/boardRecords';
import { openTestSession } from '../../../tests/support/testSession';
import { patchCanvasSettings } from '../boardSettings';
import { snapResize } from './snapping';

/**
 * The right side is at 203: a card's line at 207 wins although the grid, at 200, is nearer. The
 * bottom, at 107, meets no card and goes to 100.
 */
const sized = { x: 13, y: 13, width: 190, height: 94 };
// Its lines are 207, 257, 307 and 303, 353, 403. Those of "far" would be nearer, but it is out of sight.
const cards = [card('self', sized), card('other', { x: 207, y: 303 }), card('far', { x: 204, y: 900 })];
/**
 * Runs from the top of the resized card to the bottom of "other".
 */
const guide = { axis: 'x', at: 207, from: 13, to: 403 };

// At zoom 1.6 the reach is 6 / 1.6 = 3.75, short of the gap of 4, so the grid takes over.
test.each([
  [{ right: true }, {}, { width: 194 }, [guide]],
  [{ right: true, bottom: true }, {}, { width: 194, height: 87 }, [guide]],
  [{ left: true, top: true }, {}, { x: 20, y: 20, width: 183, height: 87 }, []],
  [{ right: true }, { snapObjects: false }, { width: 187 }, []],
  [{ right: true, bottom: true }, { snapGrid: false }, { width: 194 }, [guide]],
  [{ right: true }, { zoom: 1.6 }, { width: 187 }, []],
  [{ right: true }, { space: true }, {}, []],
])('the sides %j snap with %j to %j', (sides, given, snapped, guides) => {
  const { zoom, space, ...settings } = { snapGrid: true, snapObjects: true, zoom: 1, space: false, ...given };
  const session = openTestSession(board(cards));
  patchCanvasSettings(settings);
  session.camera.set({ x: 0, y: 0, zoom });
  session.held.space = space;
  expect(snapResize(session, sized, sides, 'self')).toEqual({ rect: { ...sized, ...snapped }, guides });
});
