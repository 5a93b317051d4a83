import { effect, signal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { classNames } from '../classNames';
import { IconButton } from '../controls/IconButton';
import { TextButton } from '../controls/TextButton';
import { keepFocus } from '../focus';
import { Icon } from '../icons/Icon';
import { ignoreSecondTap } from '../secondTap';
import { currentToast, dismissToast, isToastLifted, type Toast, takeToastAction } from './toast';

const toastMs = 6000;
/** Errors take longer to read, and matter more. */
const errorToastMs = 15000;

/** Whoever has come to its buttons by keys isn't hurried. */
const isToastFocused = signal(false);

/** Draws the toast and takes it away after its time. */
export function ToastHost() {
  useEffect(() => effect(dismissInTime), []);
  const shown = currentToast.value;
  return shown && <ShownToast {...shown} isLifted={isToastLifted.value} />;
}

/** A double tap on one toast is none for the next, which would undo the "Undo". */
const once = (press: () => unknown) => () => {
  press();
  ignoreSecondTap();
};

interface ShownToastProps extends Toast {
  /** Whether it keeps clear of buttons at the foot of the screen. */
  readonly isLifted?: boolean;
}

export function ShownToast({ tone, title, text, progress, icon, action, isLifted = false }: ShownToastProps) {
  const isError = tone === 'error';
  return (
    <div class={classNames('orvu-toast-stack', isLifted && 'is-lifted')}>
      {/* A text that loses the focus may take a bar with it, and the toast would move away under the finger. */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it isn't pressed itself */}
      <div
        class={`orvu-toast ${isError ? 'mod-danger' : 'mod-accent'}`}
        role={isError ? 'alert' : 'status'}
        onMouseDown={keepFocus}
        onFocusIn={() => (isToastFocused.value = true)}
        onFocusOut={() => (isToastFocused.value = false)}
      >
        <Icon name={icon ?? (isError ? 'circle-alert' : 'check')} />
        <div>
          {title && <p class="orvu-toast-title">{title}</p>}
          <p class="orvu-toast-body">{text}</p>
          {progress && progress.total > 0 && <ToastProgress {...progress} />}
        </div>
        {action && (
          <TextButton label={action.label} mods="mod-ghost orvu-toast-action" onClick={once(takeToastAction)} />
        )}
        <IconButton icon="x" label="Dismiss" size={16} onClick={once(dismissToast)} />
      </div>
    </div>
  );
}

function ToastProgress({ done, total }: NonNullable<Toast['progress']>) {
  return (
    <div
      class="orvu-toast-progress"
      role="progressbar"
      aria-valuemin={0}
      aria-valuemax={total}
      aria-valuenow={done}
      style={{ '--done': done / total }}
    />
  );
}

/** Runs anew for each toast, so that one that replaces another has its whole life before it. */
function dismissInTime() {
  const shown = currentToast.value;
  if (!shown) isToastFocused.value = false;
  if (!shown || isToastFocused.value) return;
  const timer = setTimeout(dismissToast, shown.durationMs ?? (shown.tone === 'error' ? errorToastMs : toastMs));
  return () => clearTimeout(timer);
}
