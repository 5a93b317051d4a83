import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { useTypedOver } from '../../components/properties/useTypedOver';
import { numbersOfEveryKeyboard } from '../../shared/controls/numbersOfEveryKeyboard';
import { offerToCopy } from '../../shared/copyToClipboard';
import { parseIsoDay } from '../../shared/dates/days';
import { isImeKey } from '../../shared/keyboard';
import { onPageLeaving } from '../../shared/onPageLeaving';
import { inputTypes } from './cellEditorFor';

interface CellInputProps {
  /** The note and its property that are written. */
  readonly path: string;
  readonly propKey: string;
  readonly kind: 'date' | 'number' | 'text';
  readonly text: string;
  readonly label: string;
  /** Answers whether the value was written. */
  readonly onWrite: (value: string | number | null) => boolean;
}

/** What a typed text writes into a cell that shows `text`; undefined for nothing. */
function valueToWrite(typed: string, text: string, kind: CellInputProps['kind']): string | number | null | undefined {
  const trimmed = typed.trim();
  if (trimmed === text) return undefined;
  if (trimmed === '') return null;
  if (kind !== 'number') return trimmed;
  return Number.isFinite(Number(trimmed)) ? Number(trimmed) : undefined;
}

/**
 * A cell that is typed into. It writes when it is left or scrolled away, and keeps a text that is refused, marked. When it
 * goes, that can still be copied.
 */
export function CellInput({ path, propKey, kind, text, label, onWrite }: CellInputProps) {
  const [pending, setPending] = useState<string | null>(null);
  const [isRefused, setRefused] = useState(false);
  /** The field, while it holds what wasn't written. */
  const typedIn = useRef<HTMLInputElement | null>(null);
  const isEntered = useRef(false);
  const typed = useTypedOver(path, propKey);

  const discard = () => {
    typed.end();
    typedIn.current = null;
    setPending(null);
    setRefused(false);
  };
  const commit = () => {
    const input = typedIn.current;
    if (!input) return;
    // A field reads as empty while it holds half a date or no number, and that must not clear the property.
    if (input.validity.badInput) input.value = text;
    const value = valueToWrite(input.value, text, kind);
    const isDone = value === undefined || (typed.mayWrite(value, isEntered.current, discard) && onWrite(value));
    if (isDone) discard();
    else setRefused(true);
  };
  const latestCommit = useRef(commit);
  latestCommit.current = commit;
  const isPending = pending !== null;
  useLayoutEffect(() => {
    if (!isPending) return;
    const stop = onPageLeaving(() => latestCommit.current());
    return () => {
      stop();
      latestCommit.current();
      const lost = typedIn.current?.value.trim();
      typedIn.current = null;
      if (lost) offerToCopy(lost);
    };
  }, [isPending]);

  // A field of a type shows nothing of a value that is of another.
  const fits = text === '' || (kind === 'date' ? parseIsoDay(text) !== null : Number.isFinite(Number(text)));
  const type = fits ? kind : 'text';
  return (
    <input
      {...inputTypes[type]}
      class="orvu-base-field"
      step={type === 'number' ? 'any' : undefined}
      aria-label={label}
      aria-invalid={isRefused || undefined}
      placeholder="Empty"
      enterKeyHint="done"
      data-empty={(pending ?? text) === '' || undefined}
      value={pending ?? text}
      onBeforeInput={type === 'number' ? numbersOfEveryKeyboard : undefined}
      onInput={({ currentTarget }) => {
        typed.begin();
        typedIn.current = currentTarget;
        setPending(currentTarget.value);
      }}
      onBlur={() => {
        // The row may move away: a tap that takes the focus has to reach its target first.
        if (isEntered.current) commit();
        else setTimeout(() => latestCommit.current());
        isEntered.current = false;
      }}
      onKeyDown={(event) => {
        if (isImeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
        event.preventDefault();
        if (event.key === 'Escape') discard();
        isEntered.current = true;
        event.currentTarget.blur();
      }}
    />
  );
}
