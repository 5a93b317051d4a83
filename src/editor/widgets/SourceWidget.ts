import { WidgetType } from '@codemirror/view';
import { sameItems } from '../../shared/sameItems';

/** Stands for a stretch of source, and is pressed as if it were text: the editor gets what happens on it. */
export abstract class SourceWidget extends WidgetType {
  /** `drawnFrom` is all that the drawing depends on: widgets that agree in it share their element. */
  constructor(private readonly drawnFrom: readonly unknown[]) {
    super();
  }

  override eq(other: SourceWidget): boolean {
    return sameItems(this.drawnFrom, other.drawnFrom);
  }

  override ignoreEvent(_event: Event): boolean {
    return false;
  }
}
