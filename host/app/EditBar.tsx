import { Icon } from '../../src/shared/icons/Icon';
import { type EditCommand, editCommands, runCommand, textPlace } from './editCommands';
import { isTyping } from './typing';

/** Stands above the on-screen keyboard while a text is written. */
export function EditBar() {
  const kind = textPlace.value;
  if (!kind || !isTyping.value) return null;
  const groups = editCommands.map((group) => group.filter(({ inCode }) => inCode || kind === 'note'));
  return (
    <div class="orvu-tools phone-edit-bar" role="toolbar" aria-label="Format" onMouseDown={keepFocus}>
      {groups
        .filter((group) => group.length > 0)
        .map((group) => (
          <div key={group[0]?.name} class="phone-edit-group">
            {group.map((command) => (
              <CommandButton key={command.name} {...command} />
            ))}
          </div>
        ))}
    </div>
  );
}

function CommandButton({ name, label, icon, text }: EditCommand) {
  return (
    <button
      type="button"
      class="orvu-btn mod-ghost mod-icon"
      tabIndex={-1}
      aria-label={label}
      title={label}
      onClick={() => runCommand(name)}
    >
      {icon ? <Icon name={icon} size={18} /> : text}
    </button>
  );
}

/** A press would take the focus from the text, and with it the keyboard. */
function keepFocus(event: MouseEvent): void {
  event.preventDefault();
}
