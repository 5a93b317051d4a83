import { ViewPlugin } from '@codemirror/view';

/**
 * Whoever walks through a page with Tab walks on through its text, which Tab indents for those who write there: from the
 * first other key or press on.
 */
export const tabFocus = ViewPlugin.define(
  () => ({
    isPressedHere: false,
  }),
  {
    // Not handlers: what the keymap has answered never reaches those.
    eventObservers: {
      keydown({ key, repeat }, view) {
        if (key === 'Tab' && (this.isPressedHere || !repeat)) this.isPressedHere = true;
        else if (key === 'Tab') view.setTabFocusMode(true);
        else if (key !== 'Shift') view.setTabFocusMode(false);
      },
      keyup({ key }, view) {
        if (key !== 'Tab') return;
        if (!this.isPressedHere && view.hasFocus) view.setTabFocusMode(true);
        this.isPressedHere = false;
      },
      mousedown: (_, view) => view.setTabFocusMode(false),
    },
  },
);
