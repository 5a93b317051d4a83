import { useEffect, useRef, useState } from 'preact/hooks';
import { Avatar } from '../../shared/blocks/Avatar';
import { TextButton } from '../../shared/controls/TextButton';
import { startFollowing } from './follow';
import { memberEmail, type Peer, presenceStatusText } from './presentPeople';

const presenceCardDelay = 300;

interface StackProps {
  readonly people: readonly Peer[];
  readonly max?: number;
  readonly size?: number;
  /** Whether pressing a person follows them. Otherwise it shows their card. */
  readonly follow?: boolean;
}

/** The avatars of the first few people, and how many more there are. */
export function PresenceStack({ people, max = 3, size = 24, follow = true }: StackProps) {
  if (people.length === 0) return null;
  const more = people.length - max;
  return (
    <span class="orvu-avatar-stack orvu-presence-stack" style={{ '--orvu-avatar-size': `${size}px` }}>
      {people.slice(0, max).map((person) => (
        <PresencePerson key={person.account_id} person={person} size={size} follow={follow} />
      ))}
      {more > 0 && (
        <span class="orvu-avatar orvu-avatar-more" title={`${more} more`}>
          +{more}
        </span>
      )}
    </span>
  );
}

interface PersonProps {
  readonly person: Peer;
  readonly size: number;
  readonly follow: boolean;
}

/** One avatar, with a card that tells who it is and what they do. */
function PresencePerson({ person, size, follow }: PersonProps) {
  const { shownAt, toggle, handlers } = usePersonCard(!follow);
  const { account_id: id, name, idle, mode } = person;
  const email = memberEmail(id);
  const label = name || email;
  return (
    <span class="orvu-presence-person" {...handlers}>
      <button
        type="button"
        class="orvu-presence-avatar"
        aria-label={follow ? `Follow ${label}` : label}
        aria-expanded={follow ? undefined : shownAt !== null}
        onClick={follow ? () => startFollowing(person) : toggle}
      >
        <Avatar {...{ id, name, email, size }} state={idle ? 'idle' : 'active'} editing={mode === 'editing' && !idle} />
      </button>
      {shownAt !== null && (
        <span class="orvu-presence-card" role="tooltip">
          <Avatar {...{ id, name, email }} size={28} />
          <span class="orvu-presence-card-name">{label}</span>
          {email !== '' && email !== name && <span class="orvu-presence-card-email">{email}</span>}
          <span class="orvu-presence-card-line">{presenceStatusText(person, shownAt)}</span>
          {follow && <TextButton label="Follow" onClick={() => startFollowing(person)} />}
        </span>
      )}
    </span>
  );
}

/** Since when the card is shown, null while it isn't. A mouse or a pen opens it by resting on the person. */
function usePersonCard(closesFromOutside: boolean) {
  const [shownAt, setShownAt] = useState<number | null>(null);
  const ref = useRef<HTMLSpanElement>(null);
  const hover = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  const watchesPresses = closesFromOutside && shownAt !== null;

  useEffect(() => () => clearTimeout(hover.current), []);
  useEffect(() => {
    if (!watchesPresses) return undefined;
    const onPress = ({ target }: PointerEvent) => {
      if (!(target instanceof Node && ref.current?.contains(target))) setShownAt(null);
    };
    addEventListener('pointerdown', onPress, true);
    return () => removeEventListener('pointerdown', onPress, true);
  }, [watchesPresses]);

  const handlers = {
    ref,
    onPointerEnter({ pointerType }: PointerEvent) {
      if (pointerType !== 'touch') hover.current = setTimeout(() => setShownAt(Date.now()), presenceCardDelay);
    },
    onPointerLeave({ pointerType }: PointerEvent) {
      clearTimeout(hover.current);
      if (pointerType !== 'touch') setShownAt(null);
    },
  };
  return { shownAt, handlers, toggle: () => setShownAt(shownAt === null ? Date.now() : null) };
}
