/*
 * Shows the shared buttons, fields, switches, pickers and the calendar bar as small live samples,
 * listed by title for the gallery. The exported list pairs a title with a component, and that
 * component keeps whatever state its controls need in its own hooks. Values run down as props and
 * come back through the setters handed over as callbacks, so a control moves only because its
 * sample renders again. Option lists stand at module level as constants, and the types of the
 * chosen ids are derived from them. Nothing picked here is stored beyond the mounted sample.
 */
import { useState } from 'preact/hooks';
import { PanelSection } from '../../../../src/shared/blocks/PanelSection';
import { CalendarRangeBar } from '../../../../src/shared/controls/CalendarRangeBar';
import { ChoiceCards } from '../../../../src/shared/controls/ChoiceCards';
import { IconButton } from '../../../../src/shared/controls/IconButton';
import { PanelRow } from '../../../../src/shared/controls/PanelRow';
import { RangeSetting } from '../../../../src/shared/controls/RangeSetting';
import { SegmentedButtons } from '../../../../src/shared/controls/SegmentedButtons';
import { SelectSetting } from '../../../../src/shared/controls/SelectSetting';
import { SwitchRow } from '../../../../src/shared/controls/SwitchRow';
import { TextSetting } from '../../../../src/shared/controls/TextSetting';
import { Tile, TileGrid } from '../../../../src/shared/controls/Tile';
import { type CalendarViewKind, calendarViews } from '../../../../src/shared/dates/calendarRanges';
import { todayIso } from '../../../../src/shared/dates/days';
import { Icon } from '../../../../src/shared/icons/Icon';
import type { GallerySection } from '../section';

/**
 * The components are function declarations further down, which are hoisted, so the list can name
 * them before they appear. An arrow function kept in a const below this point could not be named
 * here directly, as reading it while the module loads would throw.
 */
export const controlSections: readonly GallerySection[] = [
  { title: 'Buttons', Samples: Buttons },
  { title: 'Tools', Samples: Tools },
  { title: 'Fields', Samples: Fields },
  { title: 'Small fields', Samples: SmallFields },
  { title: 'Switches, sliders, check boxes', Samples: Switches },
  { title: 'One of a few', Samples: Segments },
  { title: 'One of a few, with a picture', Samples: Cards },
  { title: 'One of many', Samples: Tiles },
  { title: 'Calendar range', Samples: CalendarRange },
];

/**
 * Mostly bare markup, since the look of a button comes from its classes: orvu-btn is the base and
 * the mod- classes are combined on top, as in mod-primary with mod-danger. Pressed and disabled
 * states are given as the attributes aria-pressed and disabled.
 */
function Buttons() {
  // One handler that does nothing serves the icon buttons, which are here to be looked at and
  // pressed without effect.
  const nothing = () => {};
  return (
    <>
      <div class="gallery-row">
        <button type="button" class="orvu-btn mod-primary">
          <span>Create</span>
        </button>
        <button type="button" class="orvu-btn">
          <span>Cancel</span>
        </button>
        <button type="button" class="orvu-btn mod-ghost">
          <span>Reset</span>
        </button>
        <button type="button" class="orvu-btn mod-primary mod-danger">
          <span>Delete</span>
        </button>
      </div>
      <div class="gallery-row">
        <button type="button" class="orvu-btn mod-sm">
          <Icon name="plus" />
          <span>Add</span>
        </button>
        <button type="button" class="orvu-btn mod-sm" aria-pressed="true">
          <span>On</span>
        </button>
        <button type="button" class="orvu-btn mod-sm mod-ghost mod-danger">
          <span>Discard</span>
        </button>
        <button type="button" class="orvu-btn mod-sm" disabled>
          <span>Disabled</span>
        </button>
        <IconButton icon="star" label="Star" onClick={nothing} />
      </div>
      <div class="gallery-row">
        <IconButton icon="pin" label="Pin" onClick={nothing} />
        <IconButton icon="pin" label="Pinned" pressed onClick={nothing} />
        <IconButton icon="pin" label="Not to be pinned" disabled onClick={nothing} />
        <button type="button" class="orvu-btn mod-icon mod-primary" aria-label="New">
          <Icon name="plus" />
        </button>
        <button type="button" class="orvu-btn mod-icon" aria-label="Share">
          <Icon name="share" />
        </button>
        <button type="button" class="orvu-link-btn orvu-hit">
          Show all
        </button>
      </div>
      <div class="gallery-row">
        <button type="button" class="orvu-btn gallery-focus">
          <span>Keyboard focus</span>
        </button>
        <button type="button" class="orvu-btn" disabled>
          <Icon name="refresh-cw" class="orvu-spinner" />
          <span>Syncing…</span>
        </button>
      </div>
      <div class="gallery-row">
        <button type="button" class="orvu-btn">
          <Icon name="folder-input" />
          <span>Move to “What the neighbours grow, and when”</span>
        </button>
      </div>
    </>
  );
}

/** What finds no room is reached by a swipe. */
function Tools() {
  // Pairs of icon name and visible label. With as const an entry is a fixed pair, so it can be
  // taken apart by position below. The label is also the key of its button, so two tools must not
  // share one.
  const tools = [
    ['list-filter', 'Filter'],
    ['arrow-down-up', 'Sort'],
    ['columns-3', 'Columns'],
    ['group', 'Group'],
    ['search', 'Search'],
  ] as const;
  return (
    <div class="orvu-tools">
      {tools.map(([icon, label]) => (
        <button key={label} type="button" class="orvu-btn mod-sm">
          <Icon name={icon} />
          <span>{label}</span>
        </button>
      ))}
    </div>
  );
}

/**
 * No state is held here. The inputs carry at most a starting value, and what is typed stays in the
 * DOM element alone. The date input needs its value in year-month-day form, as HTML shows an empty
 * field for anything else. The folder field is marked by aria-invalid to show the look of a
 * refused value; no check is run.
 */
function Fields() {
  return (
    <div class="gallery-stack">
      <input class="orvu-input" placeholder="Event title" aria-label="Event title" />
      <div class="gallery-row">
        <label class="orvu-field">
          <Icon name="search" />
          <input class="orvu-input" type="search" placeholder="Search files" aria-label="Search files" />
        </label>
        <select class="orvu-select" style={{ width: '136px' }} aria-label="Calendar">
          <option>Family</option>
          <option>Plot 14</option>
        </select>
      </div>
      <div class="gallery-row">
        <input class="orvu-input" style={{ flex: '1' }} type="date" value="2026-10-14" aria-label="Day" />
        <input class="orvu-input" style={{ flex: '1' }} value="plot 14" aria-invalid="true" aria-label="Folder" />
      </div>
      <textarea class="orvu-textarea" rows={2} placeholder="Leave a comment…" aria-label="Comment" />
    </div>
  );
}

/**
 * Offered both by the select in SmallFields and by the segmented buttons in Segments, so a change
 * here shows in two sections. The as const keeps the ids as literals, which the type below depends
 * on.
 */
const widths = [
  { id: 'normal', label: 'Normal' },
  { id: 'wide', label: 'Wide' },
  { id: 'full', label: 'Full' },
] as const;

/**
 * Works out to 'normal' | 'wide' | 'full'. A new entry in the list widens the type by itself,
 * while renaming 'normal' makes the two useState calls that start with it fail to compile.
 */
type Width = (typeof widths)[number]['id'];

/**
 * The two settings report differently: the select hands over an id from the list through onPick,
 * the text field a string through onCommit. Both setters are passed as they are, so the reported
 * value becomes the state unchanged, an empty folder name included. The width is separate from the
 * one in Segments, though the options are shared.
 */
function SmallFields() {
  const [width, setWidth] = useState<Width>('normal');
  const [folder, setFolder] = useState('Garden');
  return (
    <>
      <PanelRow label="Column width">
        <SelectSetting label="Column width" value={width} options={widths} onPick={setWidth} />
      </PanelRow>
      <PanelRow label="Folder for new notes" hint="Leave it empty for the vault itself">
        <TextSetting label="Folder for new notes" value={folder} onCommit={setFolder} />
      </PanelRow>
    </>
  );
}

/**
 * The switches and the slider are driven by state. The three check boxes at the end are plain
 * inputs without a handler, there for the looks of checked, unchecked and locked.
 */
function Switches() {
  // Has to lie within the min and max of the slider below, 120 to 420. The format function turns
  // the number into the text to show, so 240 reads as 240px.
  const [size, setSize] = useState(240);
  const [snaps, setSnaps] = useState(true);
  const [hasMinimap, setHasMinimap] = useState(false);
  return (
    <>
      <PanelRow label="Snap to grid" hint="Cards line up every 20 px">
        <SwitchRow label="Snap to grid" checked={snaps} onChange={setSnaps} />
      </PanelRow>
      <PanelRow label="Minimap">
        <SwitchRow label="Minimap" checked={hasMinimap} onChange={setHasMinimap} />
      </PanelRow>
      <PanelRow label="Card size">
        <RangeSetting
          label="Card size"
          value={size}
          min={120}
          max={420}
          step={1}
          format={(value) => `${value}px`}
          onInput={setSize}
        />
      </PanelRow>
      <div class="gallery-row" style={{ columnGap: '24px' }}>
        <label class="orvu-check-label">
          <input type="checkbox" class="orvu-checkbox" checked />
          Title
        </label>
        <label class="orvu-check-label">
          <input type="checkbox" class="orvu-checkbox" />
          Tags
        </label>
        <label class="orvu-check-label">
          <input type="checkbox" class="orvu-checkbox" checked disabled />
          Always
        </label>
      </div>
    </>
  );
}

/**
 * Like the widths, but with an icon for the segments. The ids give the Layout type below, so
 * 'board' as the first choice is checked against this list.
 */
const layouts = [
  { id: 'list', label: 'List', icon: 'list' },
  { id: 'board', label: 'Board', icon: 'columns-3' },
  { id: 'calendar', label: 'Calendar', icon: 'calendar' },
] as const;

type Layout = (typeof layouts)[number]['id'];

/**
 * Shows the control with words alone, with icons, and locked.
 */
function Segments() {
  const [width, setWidth] = useState<Width>('normal');
  // One state feeds both layout controls. Picking List in the upper one therefore moves the locked
  // one to List as well, which shows that a disabled control still follows its value.
  const [layout, setLayout] = useState<Layout>('board');
  return (
    <div class="gallery-stack">
      <PanelSection label="Width">
        <SegmentedButtons label="Width" value={width} options={widths} onPick={setWidth} />
      </PanelSection>
      <SegmentedButtons label="Layout" value={layout} options={layouts} onPick={setLayout} />
      <SegmentedButtons label="Layout, locked" value={layout} options={layouts} onPick={setLayout} disabled />
    </div>
  );
}

/**
 * The preview is a function rather than a finished element, so a call makes a new icon and no
 * single element is shared between places or renders. It also means that no icon is created while
 * the module loads.
 */
const engines = [
  { id: 'local', label: 'On this device', preview: () => <Icon name="monitor" size={22} /> },
  { id: 'cloud', label: 'In the cloud', preview: () => <Icon name="cloud" size={22} /> },
  { id: 'key', label: 'Your own key', preview: () => <Icon name="key-round" size={22} /> },
] as const;

/**
 * The state type is read from the list in place, 'local' | 'cloud' | 'key', as no other component
 * needs a name for it.
 */
function Cards() {
  const [engine, setEngine] = useState<(typeof engines)[number]['id']>('local');
  return <ChoiceCards label="Speech engine" value={engine} options={engines} onPick={setEngine} />;
}

/**
 * The label is more than a caption: Tiles uses it as the key and to tell which tile is selected,
 * so labels must be unique here. Only the last entry carries disabled; for the others the prop is
 * simply absent.
 */
const shapes = [
  { icon: 'square', label: 'Default' },
  { icon: 'circle', label: 'Circle' },
  { icon: 'diamond', label: 'Diamond' },
  { icon: 'database', label: 'Database' },
  { icon: 'file', label: 'Document' },
  { icon: 'columns-3', label: 'Predefined process' },
  { icon: 'sticky-note', label: 'Note' },
  { icon: 'cloud', label: 'Cloud', disabled: true },
] as const;

/**
 * Spreading the entry passes icon, label and, where present, disabled to the tile. Selection
 * compares labels, so after picking Circle the state is 'Circle' and just that tile gets selected
 * as true.
 */
function Tiles() {
  // The type is inferred as plain string, so the compiler does not notice if this no longer
  // matches a label above. No tile would then start out selected.
  const [shape, setShape] = useState('Default');
  return (
    <TileGrid>
      {shapes.map((tile) => (
        <Tile key={tile.label} {...tile} selected={tile.label === shape} onPick={() => setShape(tile.label)} />
      ))}
    </TileGrid>
  );
}

/**
 * Two bars share one anchor day, so moving it in either moves both. The upper one can also change
 * its range, for which it gets the views and onRange; the lower one stays at two weeks and is
 * given neither.
 */
function CalendarRange() {
  // Read again on each render, while useState takes only the value of the first. If midnight
  // passes, a later render moves today on and leaves the anchor where it was.
  const today = todayIso();
  const [anchor, setAnchor] = useState(today);
  const [range, setRange] = useState<CalendarViewKind>('month');
  return (
    <div class="gallery-stack">
      <CalendarRangeBar
        range={range}
        anchor={anchor}
        today={today}
        onAnchor={setAnchor}
        views={calendarViews}
        onRange={setRange}
      />
      <CalendarRangeBar range="2weeks" anchor={anchor} today={today} onAnchor={setAnchor} />
    </div>
  );
}
