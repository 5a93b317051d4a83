/*
 * Draws the remarks that came with a base, split into problems and notes. What does not stand in
 * the open is folded behind one button, which counts just the folded lines. `isProblem` decides
 * the split, and `line` asks it again for the class and the icon, so both sorts share one markup.
 */
import { useState } from 'preact/hooks';
import type { BaseDiagnostic } from '../bridge/records/bases';
import { Icon } from '../shared/icons/Icon';
import { pluralize } from '../shared/text/countTexts';

interface DiagnosticsProps {
  readonly items: readonly BaseDiagnostic[];
  readonly show: 'all' | 'problems' | 'off';
  /** Whether problems stand in the open. Mere notes always wait behind the disclosure. */
  readonly defaultOpen: boolean;
}

/**
 * These two codes make a problem. An item with another code counts as a note, so it shows under
 * 'all' alone.
 */
function isProblem({ code }: BaseDiagnostic): boolean {
  return code === 'base_syntax' || code === 'base_expression';
}

/** What the host found wrong or worth a remark in a base. */
export function Diagnostics({ items, show, defaultOpen }: DiagnosticsProps) {
  const [isOpen, setOpen] = useState(false);
  const problems = items.filter(isProblem);
  const notes = show === 'all' ? items.filter((item) => !isProblem(item)) : [];
  if (show === 'off' || problems.length + notes.length === 0) return null;
  // With 2 problems and 3 notes the button says 3 when `defaultOpen` is set, otherwise 5. At 0
  // there is no button.
  const folded = notes.length + (defaultOpen ? 0 : problems.length);
  return (
    <div class="orvu-base-diags">
      {(defaultOpen || isOpen) && problems.map(line)}
      {folded > 0 && (
        <button type="button" class="orvu-base-diag" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          <Icon name={isOpen ? 'chevron-down' : 'chevron-right'} size={14} />
          {`${pluralize(folded, 'note')} about this view`}
        </button>
      )}
      {isOpen && notes.map(line)}
    </div>
  );
}

function line(item: BaseDiagnostic, index: number) {
  return (
    <p key={index} class={isProblem(item) ? 'orvu-base-diag is-problem' : 'orvu-base-diag'}>
      <Icon name={isProblem(item) ? 'triangle-alert' : 'info'} size={14} />
      <span>
        <code>{item.code}</code> {item.message}
        {typeof item.line === 'number' && ` (line ${item.line})`}
      </span>
    </p>
  );
}
