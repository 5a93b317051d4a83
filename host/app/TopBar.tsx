import { IconButton } from '../../src/shared/controls/IconButton';
import { MoreButton } from './MoreButton';
import { goBack, openFile, openMode, openPlace, switchMode } from './openPlace';
import { placeTitle } from './places';
import { dirtyPath } from './saving';

const modes = {
  read: { icon: 'pencil', label: 'Edit' },
  edit: { icon: 'book-open', label: 'Read' },
} as const;

export function TopBar() {
  const place = openPlace.value;
  const mode = openMode.value;
  return (
    <>
      <IconButton icon="arrow-left" label="Back" onClick={goBack} />
      <h1 dir="auto">{place && placeTitle(place)}</h1>
      {place && dirtyPath.value === openFile.value && (
        <span class="phone-dirty" role="img" aria-label="Not saved yet" title="Not saved yet" />
      )}
      <div class="orvu-spacer" />
      {mode && <IconButton {...modes[mode]} onClick={switchMode} />}
      <MoreButton />
    </>
  );
}
