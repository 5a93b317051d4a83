import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { IconButton } from '../controls/IconButton';
import { rememberFocus } from '../focus';
import { takeEscape } from '../keyboard';
import { randomId } from '../randomId';
import { trapTabFocus } from '../trapTabFocus';

interface ModalProps {
  readonly title: string;
  /** "wide" gives a large dialog, on a phone a sheet from below. */
  readonly size?: 'wide';
  readonly onClose: () => void;
  /** Replaces title and close button. What carries `data-orvu-focus` inside the dialog then gets the focus, or else the
   *  dialog itself. */
  readonly head?: ComponentChildren;
  readonly foot?: ComponentChildren;
  readonly children: ComponentChildren;
}

/** The frame of every dialog. It keeps the focus while it is open, and gives it back afterwards. */
export function Modal({ title, size, onClose, head, foot, children }: ModalProps) {
  const dialog = useRef<HTMLDivElement>(null);
  const [titleId] = useState(() => `orvu-modal-${randomId()}`);
  // Read before anything inside takes the focus.
  const [giveFocusBack] = useState(() => rememberFocus(document.activeElement));
  // After a key in the dialog, a button that a finger had pressed would get a ring.
  const [focusVisible] = useState(() => document.activeElement?.matches(':focus-visible') ?? false);

  useLayoutEffect(() => {
    const wished = dialog.current?.querySelector<HTMLElement>('[data-orvu-focus]');
    if (wished || !dialog.current?.contains(document.activeElement)) (wished ?? dialog.current)?.focus();
    return () => giveFocusBack({ focusVisible });
  }, [giveFocusBack, focusVisible]);

  const onKeyDown = (event: KeyboardEvent) => {
    trapTabFocus(event);
    takeEscape(event, onClose);
  };

  return (
    <>
      <Scrim onPress={onClose} />
      <div
        ref={dialog}
        class={size ? `orvu-modal mod-${size}` : 'orvu-modal'}
        role="dialog"
        aria-modal="true"
        aria-labelledby={head ? undefined : titleId}
        aria-label={head ? title : undefined}
        tabIndex={-1}
        onKeyDown={onKeyDown}
      >
        {head ? (
          <div class="orvu-modal-head mod-custom">{head}</div>
        ) : (
          <div class="orvu-modal-head">
            <h2 class="orvu-modal-title" id={titleId} tabIndex={-1} dir="auto" data-orvu-focus>
              {title}
            </h2>
            <div class="orvu-spacer" />
            <IconButton icon="x" label="Close" size={16} onClick={onClose} />
          </div>
        )}
        <div class="orvu-modal-body">{children}</div>
        {foot && <div class="orvu-modal-foot">{foot}</div>}
      </div>
    </>
  );
}

/** The shade between the page and a dialog. */
export function Scrim({ onPress }: { readonly onPress: () => void }) {
  // biome-ignore lint/a11y: those who can't see the shade have Escape and the dialog's buttons
  return <div class="orvu-scrim" onClick={onPress} />;
}
