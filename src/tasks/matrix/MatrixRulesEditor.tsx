/*
 * Edits the rules by which the matrix judges importance and urgency, sorts its tasks and chooses
 * which to show. Every control reads the current rules from the preferences and hands a partial
 * change to `changeRules`, which stores a complete, normalised set. There is no draft and no save
 * step: a change takes effect as it is made. `MatrixRulesButton` opens the controls in a popover.
 */
import { PanelRow } from '../../shared/controls/PanelRow';
import { RangeSetting } from '../../shared/controls/RangeSetting';
import { SegmentedButtons } from '../../shared/controls/SegmentedButtons';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { SwitchRow } from '../../shared/controls/SwitchRow';
import { Icon } from '../../shared/icons/Icon';
import { openPopover } from '../../shared/popover/popoverState';
import { pluralize } from '../../shared/text/countTexts';
import { patchPreferences, preferences } from '../../state/settings/preferences';
import { normaliseTaskMatrix, type TaskMatrixSettings } from '../../state/settings/taskMatrixSettings';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { sortOptions } from '../toolbar/arrangements';

/**
 * The ids are stored as the rules' `dateField`; `as const` keeps them literal, so that `onPick`
 * hands over one of these three and not just any string.
 */
const dateOptions = [
  { id: 'either', label: 'Either' },
  { id: 'due', label: 'Due' },
  { id: 'scheduled', label: 'Scheduled' },
] as const;

/**
 * Replaces the whole `taskMatrix` preference, so the other rules have to be carried over from the
 * current one.
 */
function changeRules(change: Partial<TaskMatrixSettings>): void {
  // `peek` reads the latest rules without subscribing, at the moment of the change, so two quick
  // changes build on each other. Normalising comes after merging and thus sees the new value
  // together with the rest.
  patchPreferences({ taskMatrix: normaliseTaskMatrix({ ...preferences.peek().taskMatrix, ...change }) });
}

/**
 * Lists just the rules that are on or off; another key would hand `SwitchRow` a value that is no
 * boolean.
 */
interface RuleSwitchProps {
  readonly rule: 'flaggedImportant' | 'topRungUrgent' | 'showUnsorted' | 'showDone';
  readonly label: string;
  readonly disabled?: boolean;
}

function RuleSwitch({ rule, label, disabled }: RuleSwitchProps) {
  // Read through `value`, so the switch is drawn again when the rule changes elsewhere.
  const checked = preferences.value.taskMatrix[rule];
  return (
    <PanelRow label={label}>
      <SwitchRow label={label} checked={checked} disabled={disabled} onChange={(on) => changeRules({ [rule]: on })} />
    </PanelRow>
  );
}

/** What makes a task important or urgent, and what the matrix shows. */
function MatrixRulesEditor() {
  const rules = preferences.value.taskMatrix;
  // The vocabulary runs from lowest to highest, so it is reversed to put the top first, and at
  // most three rungs are offered. With low, medium, high and urgent the buttons read "urgent",
  // "high+" and "medium+", with ids 1, 2 and 3: how many rungs from the top count as important.
  const rungs = taskVocabularyCached()
    .priority.toReversed()
    .slice(0, 3)
    .map((name, index) => ({ id: String(index + 1), label: index === 0 ? name : `${name}+` }));
  // A vault without priorities gets no "Important from" row. When the stored number exceeds the
  // rungs there are, the last button is shown as picked: 3 stored with two priorities selects "2".
  // The stored number stays until the user picks another.
  return (
    <div class="orvu-matrix-rules">
      {rungs.length > 0 && (
        <PanelRow label="Important from">
          <SegmentedButtons
            label="Important from"
            value={String(Math.min(rules.importantRungs, rungs.length))}
            options={rungs}
            onPick={(id) => changeRules({ importantRungs: Number(id) })}
          />
        </PanelRow>
      )}
      <RuleSwitch rule="flaggedImportant" label="Flagged is important" />
      <PanelRow label="Urgent within">
        <RangeSetting
          label="Urgent within"
          value={rules.urgentWithinDays}
          min={0}
          max={14}
          step={1}
          format={(days) => (days === 0 ? 'Today' : pluralize(days, 'day'))}
          onInput={(urgentWithinDays) => changeRules({ urgentWithinDays })}
        />
      </PanelRow>
      <RuleSwitch rule="topRungUrgent" label="Top priority is urgent" disabled={rules.importantRungs === 1} />
      <PanelRow label="Date">
        <SegmentedButtons
          label="Urgency date"
          value={rules.dateField}
          options={dateOptions}
          onPick={(dateField) => changeRules({ dateField })}
        />
      </PanelRow>
      <RuleSwitch rule="showUnsorted" label="Show unsorted" />
      <PanelRow label="Sort by">
        <SelectSetting
          label="Sort by"
          value={rules.sort}
          options={sortOptions}
          onPick={(sort) => changeRules({ sort })}
        />
      </PanelRow>
      <RuleSwitch rule="showDone" label="Show done" />
    </div>
  );
}

/** Opens the rules from the toolbar. */
export function MatrixRulesButton() {
  // The popover gets a function that draws the editor, and the button that was pressed as its
  // anchor.
  return (
    <button
      type="button"
      class="orvu-btn mod-sm mod-ghost mod-rules"
      aria-haspopup="dialog"
      onClick={(event) =>
        openPopover(event.currentTarget, () => <MatrixRulesEditor />, { id: 'matrix-rules', label: 'Matrix rules' })
      }
    >
      <Icon name="sliders-horizontal" size={14} />
      <span>Rules</span>
    </button>
  );
}
