import { distance } from '../edges/polylines';
import { lassoSelect } from '../ink/strokeHits';
import type { BoardGesture } from './gesture';
import { areaSelector } from './select';

/** Screen pixels between two points of the loop, at least. */
const pointSpacing = 2;

/** Selects the cards and ink inside a loop; on a board that can't be changed too. */
export const lasso: BoardGesture = {
  name: 'lasso',
  start(input) {
    const { session, event } = input;
    if (event.button !== 0 || session.held.space || session.tool.peek() !== 'lasso') return null;
    const select = areaSelector(input);
    let loop = [input.world];
    let last = input.screen;
    session.gesture.value = 'lasso';
    session.lasso.value = loop;
    return {
      name: 'lasso',
      move(_event, screen, world) {
        if (distance(last, screen) < pointSpacing) return;
        last = screen;
        loop = [...loop, world];
        session.lasso.value = loop;
      },
      end() {
        session.lasso.value = null;
        select(lassoSelect(session.store.doc.peek(), loop));
      },
      cancel() {
        session.lasso.value = null;
      },
    };
  },
};
