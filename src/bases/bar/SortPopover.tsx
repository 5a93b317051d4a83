/*
 * Edits the sort keys and the grouping of a view. Nothing is kept here: each action builds a new
 * list or a new grouping, hands it to `onChange` or `onGroupBy`, and the popover shows whatever
 * comes back through its props. Keys are reordered by dragging, by arrow keys or from a menu, and
 * all three ways end in the same `move`.
 */
import type { BaseSort } from '../../bridge/records/bases';
import { IconButton } from '../../shared/controls/IconButton';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import { openMenu } from '../../shared/menu/menuState';
import { moveItem } from '../../shared/moveItem';
import { sameItems } from '../../shared/sameItems';
import { useDragReorder } from '../../shared/useDragReorder';
import type { PropertyChoice } from '../columns/propertyChoices';
import { moveEntries, openContextMenu } from '../moveEntries';
import { noneOption, unlistedOption, withCurrent } from '../selectOptions';

interface SortPopoverProps {
  /**
   * Order is priority: the first key decides, later ones settle ties.
   */
  readonly sort: readonly BaseSort[];
  readonly groupBy: BaseSort | null;
  readonly choices: readonly PropertyChoice[];
  readonly onChange: (sort: readonly BaseSort[]) => void;
  /**
   * Null ends the grouping.
   */
  readonly onGroupBy: (groupBy: BaseSort | null) => void;
}

const directionIcon = ({ descending }: BaseSort) => (descending ? 'arrow-down-wide-narrow' : 'arrow-up-narrow-wide');
/**
 * Gives a new object, as the sort in the props is read-only.
 */
const flipped = ({ property, descending }: BaseSort): BaseSort => ({ property, descending: !descending });

/**
 * Tells whether a drop belongs after a row instead of before it. For a row from 100 to 140 the
 * middle is 120: a pointer at 121 gives true, one at 120 false. Must be called while the event is
 * being handled, since `currentTarget` is cleared afterwards.
 */
function isInLowerHalf({ currentTarget, clientY }: DragEvent): boolean {
  const box = currentTarget instanceof Element && currentTarget.getBoundingClientRect();
  return box && clientY > box.top + box.height / 2;
}

/** The sort keys and the grouping of a view. Every change is handed over at once. */
export function SortPopover({ sort, groupBy, choices, onChange, onGroupBy }: SortPopoverProps) {
  // The first choice that isn't a sort key yet. Once all are in use this is undefined, and "Add
  // sort" does nothing.
  const unused = choices.find(({ id }) => !sort.some(({ property }) => property === id));
  return (
    <>
      <div class="orvu-popover-head">Sort</div>
      {sort.length === 0 && <p class="orvu-base-hint">No sort. Rows are in the order the index returns them.</p>}
      <SortKeys sort={sort} choices={choices} onChange={onChange} />
      <div class="orvu-base-line">
        <TextButton
          icon="plus"
          label="Add sort"
          mods="mod-ghost"
          onClick={() => unused && onChange([...sort, { property: unused.id, descending: false }])}
        />
      </div>
      <h4 class="orvu-base-section">Group by</h4>
      <div class="orvu-base-line">
        <SelectSetting
          label="Group by"
          value={groupBy?.property ?? ''}
          options={[noneOption, ...choices, ...unlistedOption(choices, groupBy?.property)]}
          onPick={(property) => onGroupBy(property ? { property, descending: groupBy?.descending ?? false } : null)}
        />
        {groupBy && (
          <>
            <IconButton
              icon={directionIcon(groupBy)}
              title={groupBy.descending ? 'Groups descending' : 'Groups ascending'}
              label="Direction of the groups"
              onClick={() => onGroupBy(flipped(groupBy))}
            />
            <IconButton icon="trash-2" label="Stop grouping" onClick={() => onGroupBy(null)} />
          </>
        )}
      </div>
    </>
  );
}

/**
 * One row per key. Positions to move to are gaps and not rows: gap 0 lies above the first row, and
 * with 3 keys gap 3 lies below the last.
 */
function SortKeys({ sort, choices, onChange }: Pick<SortPopoverProps, 'sort' | 'choices' | 'onChange'>) {
  // `before` counts in the list as it stood before the move. A key dropped where it already was
  // leaves the order as it is, and then nothing is handed over.
  const move = (from: number, before: number) => {
    const moved = moveItem(sort, from, before);
    if (!sameItems(moved, sort)) onChange(moved);
  };
  const drag = useDragReorder(move);
  return sort.map((key, index) => {
    const number = index + 1;
    const menu = moveEntries('rows', index, sort.length, move);
    // Puts any number of keys in the place of this one. One key replaces it, and none removes it,
    // which is how the trash button works.
    const replace = (...keys: BaseSort[]) => onChange(sort.flatMap((other, at) => (at === index ? keys : other)));
    const source = drag.source(index, key.property);
    // Only the last row can show the drop mark below itself. For the others, the gap below is
    // drawn as the gap above the next row.
    const isLast = number === sort.length;
    // By property, so that a grip keeps the focus while its key moves.
    const repeats = sort.slice(0, index).filter(({ property }) => property === key.property).length;
    // The count in front keeps the keys of the rows unique when a property occurs twice: two sorts
    // by `status` get "0 status" and "1 status".
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: the grip offers the same menu
      <div
        key={`${repeats} ${key.property}`}
        class={drag.from === index ? 'orvu-base-line is-dragging' : 'orvu-base-line'}
        data-drop={drag.over === index ? 'before' : isLast && drag.over === number ? 'after' : undefined}
        {...drag.target((event) => (isInLowerHalf(event) ? number : index))}
        onContextMenu={(event) => event.target instanceof HTMLSelectElement || openContextMenu(event, menu)}
      >
        <button
          type="button"
          class="orvu-btn mod-icon mod-ghost mod-sm"
          title="Drag to change priority"
          aria-label={`Sort ${number} priority; arrow keys move it`}
          {...source}
          onDragStart={(event) => {
            // This handler stands after the spread and replaces the one from `source`, so that one
            // has to be called here or no drag would begin.
            source.onDragStart(event);
            // Shows the whole row under the pointer; by default the browser would draw just the
            // grip.
            event.dataTransfer?.setDragImage(event.currentTarget.parentElement ?? event.currentTarget, 12, 12);
          }}
          onClick={({ currentTarget }) => openMenu(currentTarget, menu)}
          onKeyDown={(event) => {
            // Other keys pass through, so Enter and Space still click the grip and open its menu.
            if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return;
            // Otherwise the arrow key would scroll as well.
            event.preventDefault();
            // Down takes `index + 2` because the gap right below the row is its own place. From
            // row 0, gap 1 would change nothing, while gap 2 puts it behind row 1.
            move(index, event.key === 'ArrowUp' ? index - 1 : index + 2);
          }}
        >
          <Icon name="grip-vertical" size={14} />
        </button>
        <SelectSetting
          label={`Sort ${number} by`}
          value={key.property}
          options={withCurrent(choices, key.property)}
          onPick={(property) => replace({ ...key, property })}
        />
        <IconButton
          icon={directionIcon(key)}
          title={key.descending ? 'Descending' : 'Ascending'}
          label={`Direction of sort ${number}`}
          onClick={() => replace(flipped(key))}
        />
        <IconButton icon="trash-2" title="Remove this sort" label={`Remove sort ${number}`} onClick={() => replace()} />
      </div>
    );
  });
}
