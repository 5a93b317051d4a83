/*
 * Draws the row of chips that narrow the meetings, and holds no state itself. A choice goes out as
 * a patch with just the changed field, and the new filter comes back through the props. The
 * choices for source and folder come from the meetings given, those for people from the shared
 * list of attendees.
 */
import { openMenu } from '../../shared/menu/menuState';
import type { MeetingRecord } from '../meetingIndex/meetingRecord';
import { meetingAttendees } from '../meetingIndex/meetings';
import { type MeetingFilter, openChoiceMenu } from './meetingFilter';

interface FilterChipsProps {
  /** The meetings that there are to choose from. */
  readonly all: readonly MeetingRecord[];
  readonly filter: MeetingFilter;
  /**
   * Gets only the fields that change; the receiver merges them into the filter.
   */
  readonly onChange: (patch: Partial<MeetingFilter>) => void;
}

interface ChipProps {
  readonly label: string;
  readonly pressed: boolean;
  /**
   * Is given the button itself, so that a menu can be anchored to it.
   */
  readonly onPress: (chip: Element) => void;
}

const mostPeople = 30;
const daysLabel = (days: number) => `Last ${days} days`;
/**
 * An empty folder is a real choice, the root, whereas null means that no folder is chosen.
 */
const folderLabel = (folder: string) => folder || 'Vault root';

function Chip({ label, pressed, onPress }: ChipProps) {
  return (
    <button type="button" class="orvu-chip" aria-pressed={pressed} onClick={(event) => onPress(event.currentTarget)}>
      <span class="orvu-chip-label">{label}</span>
    </button>
  );
}

/** Narrows the list of meetings. */
export function FilterChips({ all, filter, onChange }: FilterChipsProps) {
  const { people, source, days, folder, actions } = filter;
  // Records without a value add nothing: "b", null, "a" and "b" give "a" and "b".
  const distinct = (key: 'source' | 'folder') => [...new Set(all.flatMap((record) => record[key] ?? []))].sort();
  const peopleMenu = () =>
    meetingAttendees.value.slice(0, mostPeople).map(({ name, count }) => ({
      label: `${name} (${count})`,
      checked: people.includes(name),
      // Builds a new array, since the filter is read-only. Picking a name again takes it out.
      run: () =>
        onChange({ people: people.includes(name) ? people.filter((other) => other !== name) : [...people, name] }),
    }));
  // The chips for source, date and folder compare with null, so that the root folder counts as
  // pressed too.
  return (
    <div class="orvu-tools" role="toolbar" aria-label="Filters">
      <Chip
        label={`${people.join(', ') || 'People'} ▾`}
        pressed={people.length > 0}
        onPress={(chip) => openMenu(chip, peopleMenu)}
      />
      <Chip
        label={`${source ?? 'Source'} ▾`}
        pressed={source !== null}
        onPress={(chip) => openChoiceMenu(chip, distinct('source'), source, (source) => onChange({ source }))}
      />
      <Chip
        label={`${days === null ? 'Date' : daysLabel(days)} ▾`}
        pressed={days !== null}
        onPress={(chip) => openChoiceMenu(chip, [7, 30, 90], days, (days) => onChange({ days }), daysLabel)}
      />
      <Chip
        label={`${folder === null ? 'Folder' : folderLabel(folder)} ▾`}
        pressed={folder !== null}
        onPress={(chip) =>
          openChoiceMenu(chip, distinct('folder'), folder, (folder) => onChange({ folder }), folderLabel)
        }
      />
      <Chip label="Has action items" pressed={actions} onPress={() => onChange({ actions: !actions })} />
    </div>
  );
}
