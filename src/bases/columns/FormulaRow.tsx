import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { IconButton } from '../../shared/controls/IconButton';
import { isImeKey, takeEscape } from '../../shared/keyboard';

interface FormulaRowProps {
  readonly name: string;
  readonly expr: string;
  /** The names of the stored formulas, in lower case. */
  readonly taken: ReadonlySet<string>;
  /** It isn't in the file yet. */
  readonly isDraft?: boolean;
  /** Answers whether it was written; what was typed stays when not. */
  readonly onCommit: (name: string, expr: string) => boolean;
  readonly onRemove: () => void;
}

/** A formula's name and expression. They are handed over on Enter, and when the focus leaves the row. */
export function FormulaRow({ name, expr, taken, isDraft = false, onCommit, onRemove }: FormulaRowProps) {
  const [typed, setTyped] = useState<{ readonly name: string; readonly expr: string } | null>(null);
  /** A row that goes away loses the focus once more, before it has heard that its text is settled. */
  const isSettled = useRef(true);
  const expression = useRef<HTMLInputElement>(null);
  useLayoutEffect(() => {
    if (isDraft) expression.current?.focus();
  }, [isDraft]);

  const shown = typed ?? { name, expr };
  const [newName, newExpr] = [shown.name.trim(), shown.expr.trim()];
  const isTaken = taken.has(newName.toLowerCase()) && (isDraft || newName.toLowerCase() !== name.toLowerCase());
  const isInvalid = newName === '' || isTaken;
  const type = (change: Partial<typeof shown>) => {
    isSettled.current = false;
    setTyped({ ...shown, ...change });
  };
  const settle = () => {
    isSettled.current = true;
    setTyped(null);
  };
  const commit = () => {
    if (isSettled.current || isInvalid || newExpr === '' || (newName === name && newExpr === expr)) return;
    if (onCommit(newName, newExpr)) settle();
  };
  const remove = () => {
    settle();
    onRemove();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && !isImeKey(event)) commit();
    takeEscape(event, isDraft ? remove : settle);
  };

  return (
    <div
      class="orvu-base-formula"
      onFocusOut={({ currentTarget, relatedTarget }) => {
        if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) commit();
      }}
    >
      <input
        type="text"
        class="orvu-input mod-sm"
        aria-label="Formula name"
        aria-invalid={isInvalid}
        title={isTaken ? `A formula named “${newName}” already exists` : undefined}
        autocapitalize="off"
        value={shown.name}
        onInput={({ currentTarget }) => type({ name: currentTarget.value })}
        onKeyDown={onKeyDown}
      />
      <span>=</span>
      <input
        ref={expression}
        type="text"
        class="orvu-input mod-sm orvu-base-code"
        aria-label={`Expression of ${name}`}
        placeholder="price / pages"
        spellcheck={false}
        autocapitalize="off"
        value={shown.expr}
        onInput={({ currentTarget }) => type({ expr: currentTarget.value })}
        onKeyDown={onKeyDown}
      />
      <IconButton
        icon="trash-2"
        title={isDraft ? 'Discard this formula' : 'Remove this formula'}
        label={`Remove formula ${name}`}
        onClick={remove}
      />
    </div>
  );
}
