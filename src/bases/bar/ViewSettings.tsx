/*
 * Renders the settings page of a single view and turns what the user enters into edit operations
 * for the bar. It keeps no state of its own: the fields show values from `tab`, and an edit goes
 * through `bar.onOps` addressed by `index`. Duplicating and deleting are handed to the shared view
 * edits, which also move the selection. A view whose layout belongs to a plugin keeps its name
 * field and layout picker, while its layout settings are disabled.
 */
import type { BaseViewConfig } from '../../bridge/records/bases';
import { IconButton } from '../../shared/controls/IconButton';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { TextButton } from '../../shared/controls/TextButton';
import { TextSetting } from '../../shared/controls/TextSetting';
import { Icon } from '../../shared/icons/Icon';
import { viewSet } from '../baseHost';
import { viewIcon, viewLayoutLabels } from '../kinds/layouts';
import { labelledOptions } from '../selectOptions';
import { BaseSettingRow } from './BaseSettingRow';
import { type BarState, barChoices } from './barState';
import { LayoutSettings } from './LayoutSettings';
import { deleteView, duplicateView } from './viewEdits';

interface ViewSettingsProps {
  readonly bar: BarState;
  /** The view that is set up, which need not be the selected one. */
  readonly index: number;
  /**
   * Must be the very object at `index` in the result's tabs, since deleteView leaves it out by
   * identity when it looks up the view to select next.
   */
  readonly tab: BaseViewConfig;
  readonly onBack: () => void;
}

/** The settings of one view. Every change is written at once. */
export function ViewSettings({ bar, index, tab, onBack }: ViewSettingsProps) {
  const disabled = !bar.editable;
  // Narrowing the kind here makes the plugin's id and owner available below; null stands for a
  // built-in layout.
  const plugin = tab.kind.kind === 'plugin' ? tab.kind : null;
  // Sends a one-key edit. The layout picker uses it for `type`, and LayoutSettings for the keys of
  // its own fields.
  const set = (key: string, value: unknown) => bar.onOps([viewSet(index, key, value)]);
  // Blank and unchanged names write nothing: with the name "Tasks", committing " Tasks " is
  // trimmed to the same text and ends here.
  const rename = (text: string) => {
    const name = text.trim();
    if (name === '' || name === tab.name) return;
    // The selection is renewed only after a successful edit of the selected view, and with the new
    // name, because the tabs at hand still hold the old one. Renaming another view leaves the
    // selection alone.
    if (bar.onOps([{ op: 'viewRename', view: index, name }]) && index === bar.active) bar.onSelect(index, name);
  };
  // A plugin's layout is not among the built-in choices, so the picker gets an extra entry whose
  // id equals the value it is given for plugin views. Being disabled, it shows the current layout
  // but can't be chosen.
  const foreignLayout = plugin ? [{ id: '', label: tab.type_raw, disabled: true }] : [];
  return (
    <>
      <div class="orvu-popover-head">
        <IconButton icon="arrow-left" title="All views" label="Back to all views" onClick={onBack} />
        View settings
      </div>
      <BaseSettingRow label="Name">
        <TextSetting label="Name" value={tab.name} disabled={disabled} onCommit={rename} />
      </BaseSettingRow>
      <BaseSettingRow label="Layout">
        <Icon name={viewIcon(tab.kind)} />
        <SelectSetting
          label="Layout"
          value={plugin ? '' : tab.kind.kind}
          options={[...foreignLayout, ...labelledOptions(viewLayoutLabels)]}
          disabled={disabled}
          onPick={(layout) => set('type', layout)}
        />
      </BaseSettingRow>
      {plugin && <p class="orvu-base-hint">{`Owned by ${plugin.owner ?? plugin.id}; change it in that plugin.`}</p>}
      <LayoutSettings tab={tab} choices={barChoices(bar)} disabled={disabled || plugin !== null} set={set} />
      <div class="orvu-base-foot">
        <TextButton
          icon="copy"
          label="Duplicate view"
          mods="mod-ghost"
          disabled={disabled}
          onClick={() => duplicateView(bar, index, tab)}
        />
        <TextButton
          icon="trash-2"
          label="Delete view"
          mods="mod-ghost mod-danger"
          disabled={disabled || bar.result.tabs.length < 2}
          onClick={() => void deleteView(bar, index, tab)}
        />
      </div>
    </>
  );
}
