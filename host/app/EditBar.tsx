import { IconButton } from '../../src/shared/controls/IconButton';
import { keepFocus } from '../../src/shared/controls/keepFocus';
import { editCommands, hasText, runCommand } from './editCommands';
import { isTyping } from './typing';

/** Stands above the on-screen keyboard while a text is written. */
export function EditBar() {
  if (!hasText.value || !isTyping.value) return null;
  return (
    <div class="orvu-tools phone-edit-bar" role="toolbar" aria-label="Format" onMouseDown={keepFocus}>
      {editCommands.map((group) => (
        <div key={group[0]?.name} class="phone-edit-group">
          {group.map(({ name, label, icon }) => (
            <IconButton key={name} icon={icon} label={label} onClick={() => runCommand(name)} />
          ))}
        </div>
      ))}
    </div>
  );
}
