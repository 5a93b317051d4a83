import { IconButton } from '../../src/shared/controls/IconButton';
import { keepFocus } from '../../src/shared/focus';
import { editCommands, runCommand } from './editCommands';
import { isTyping } from './typing';

/** Stands above the on-screen keyboard while a text is written. */
export function EditBar() {
  const groups = editCommands.value;
  if (!groups.length || !isTyping.value) return null;
  return (
    <div
      class="orvu-tools phone-edit-bar"
      role="toolbar"
      aria-label="Format"
      onMouseDown={keepFocus}
      onWheel={({ currentTarget, deltaY }) => currentTarget.scrollBy(deltaY, 0)}
    >
      {groups.map((group) => (
        <div key={group[0]?.name} class="phone-edit-group">
          {group.map((command) => (
            <IconButton
              key={command.name}
              icon={command.icon}
              label={command.label}
              onClick={() => runCommand(command)}
            />
          ))}
        </div>
      ))}
    </div>
  );
}
