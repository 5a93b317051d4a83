/*
 * Shows each problem as a message and, where the value can be coerced to its declared type, a
 * button that passes the coerced value to onWrite. Nothing is written before the button is
 * pressed.
 */
import { coerceTextValue } from '../../bridge/frontmatterValues';
import { firstWord } from '../../bridge/hostErrors';
import type { PropertyProblem, PropertyValue } from '../../bridge/records/vault';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import type { PropertyField } from './propertyField';

interface PropertyProblemsProps {
  readonly problems: readonly PropertyProblem[];
  readonly fields: readonly PropertyField[];
  readonly onWrite: (key: string, value: PropertyValue) => void;
}

/** Values that don't fit their type, each with a button where the same value can be written so that it does. */
export function PropertyProblems({ problems, fields, onWrite }: PropertyProblemsProps) {
  return problems.map(({ message, line }) => {
    // The first word of the message is the only tie between a problem and its field. When it
    // matches no field, spec and value stay undefined and the message stands alone.
    const key = firstWord(message);
    const { spec, value } = fields.find(({ propKey }) => propKey === key) ?? {};
    // Null means that there is nothing to offer. The check below compares with null, so a falsy
    // result would still get its button.
    const fixed = spec && value ? coerceTextValue(spec, value) : null;
    return (
      <div key={`${line} ${message}`} class="orvu-props-diag">
        <Icon name="circle-alert" />
        <span>{typeof line === 'number' ? `${message} (line ${line})` : message}</span>
        {spec && fixed !== null && (
          <TextButton
            label={`Set as ${spec.type}`}
            mods="mod-secondary"
            title={`Rewrite ${key} as ${spec.type}, same value`}
            onClick={() => onWrite(key, fixed)}
          />
        )}
      </div>
    );
  });
}
