import { signal } from '@preact/signals';
import type { PresentPerson } from '../../src/bridge/records/page';
import { Avatar } from '../../src/shared/blocks/Avatar';
import { isInside } from '../core/vaultPath';

const shownLimit = 3;

/** Who else has the vault open, as the page last told. */
export const presentPeople = signal<readonly PresentPerson[]>([]);

/** The people on a file. A folder whose files aren't shown stands for those as well. */
export function PeopleAt({ path, withInside }: { readonly path: string; readonly withInside: boolean }) {
  const isHere = (place: string | null) => place === path || (withInside && place !== null && isInside(place, path));
  const people = presentPeople.value.filter((person) => isHere(person.path));
  if (people.length === 0) return null;
  return (
    <span class="orvu-avatar-stack">
      {people.slice(0, shownLimit).map(({ id, name, mode, idle }) => (
        <Avatar key={id} id={id} name={name} state={idle ? 'idle' : 'active'} editing={mode === 'editing' && !idle} />
      ))}
    </span>
  );
}
