import { Icon } from '../../shared/icons/Icon';
import { runFieldKey } from '../../shared/keyboard';
import { type CellPos, cellRef } from './cells';
import { fromFieldText, toFieldText } from './cellTexts';

interface SheetFormulaBarProps {
  readonly cell: CellPos;
  readonly value: string;
  readonly readOnly: boolean;
  readonly onInput: (text: string) => void;
  readonly onCommit: (direction: 'down') => void;
  readonly onCancel: () => void;
}

/** The name of a cell, and what was typed into it. */
export function SheetFormulaBar({ cell, value, readOnly, onInput, onCommit, onCancel }: SheetFormulaBarProps) {
  return (
    <div class="orvu-sheet-formula">
      <span class="orvu-sheet-ref">{cellRef(cell.row, cell.col)}</span>
      <Icon name="sigma" class="mod-sm orvu-sheet-fx" />
      <input
        type="text"
        class="orvu-sheet-formula-input"
        aria-label="Formula"
        dir="auto"
        spellcheck={false}
        autocapitalize="off"
        autocomplete="off"
        readOnly={readOnly}
        value={toFieldText(value)}
        onInput={({ currentTarget }) => onInput(fromFieldText(currentTarget.value))}
        onKeyDown={(event) => runFieldKey(event, { Enter: () => onCommit('down'), Escape: onCancel })}
      />
    </div>
  );
}
