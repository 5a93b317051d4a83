import { Icon } from '../icons/Icon';
import { initialsOf, nameOrFallback } from '../text/personNames';
import { userHue } from '../text/textHues';

interface AvatarProps {
  /**
   * Alone decides the hue, so a changed name or email keeps the colour.
   */
  readonly id: string;
  readonly name?: string | null;
  readonly email?: string | null;
  /**
   * In pixels, passed to the styles as a custom property.
   */
  readonly size?: number;
  /** "active" shows that the person is here now. */
  readonly state?: string | undefined;
  /**
   * Shows a pencil badge, independent of `state`: the dot and the badge can appear together.
   */
  readonly editing?: boolean;
}

/** A person's initials on their own hue. */
export function Avatar({ id, name, email, size = 24, state, editing }: AvatarProps) {
  const label = nameOrFallback(name, email ?? '');
  return (
    <span
      class="orvu-avatar"
      data-state={state}
      role="img"
      aria-label={label}
      title={label}
      style={{ '--orvu-avatar-h': userHue(id), '--orvu-avatar-size': `${size}px` }}
    >
      <span class="orvu-avatar-initials" aria-hidden="true">
        {initialsOf(name, email)}
      </span>
      {state === 'active' && <span class="orvu-avatar-dot" aria-hidden="true" />}
      {editing && (
        <span class="orvu-avatar-badge" aria-hidden="true">
          <Icon name="pencil" size={7} />
        </span>
      )}
    </span>
  );
}
