import { KeyedWidget } from '../text/KeyedWidget';

/**
 * An upgraded `orvu-*` element keeps the keys that are pressed in it, and every event where its note is only read. Links
 * stay the editor's.
 */
function isForComponent(event: Event): boolean {
  const { target } = event;
  if (!(target instanceof Element) || !target.closest('[data-orvu-ready]') || target.closest('a')) return false;
  return (
    event instanceof KeyboardEvent || !target.closest('.cm-content, .orvu-embed')?.matches('[contenteditable="true"]')
  );
}

/** Keys on a check box or a button are for that: the editor would change the text at its caret, out of sight. */
function isForControl(event: Event): boolean {
  if (!(event instanceof KeyboardEvent) || event.ctrlKey || event.metaKey) return false;
  return event.target instanceof Element && event.target.closest('button, input') !== null;
}

/** Stands for a stretch of source, and is pressed as if it were text: the editor gets what happens on it. */
export abstract class SourceWidget extends KeyedWidget {
  /** Asks the host, in a pause, what drawing would ask it. */
  prefetch(): void {}

  override ignoreEvent(event: Event): boolean {
    return isForControl(event) || isForComponent(event);
  }
}
