import { WidgetType } from '@codemirror/view';
import { sameItems } from '../../shared/sameItems';

/** `drawnFrom` is all that the drawing depends on: widgets that agree in it share their element. */
export abstract class KeyedWidget extends WidgetType {
  constructor(private readonly drawnFrom: readonly unknown[]) {
    super();
  }

  override eq(other: KeyedWidget): boolean {
    return sameItems(this.drawnFrom, other.drawnFrom);
  }
}

/** Stands for text of the note, so a press on it is one on the text. */
export abstract class TextStandIn extends KeyedWidget {
  override ignoreEvent(): boolean {
    return false;
  }
}
