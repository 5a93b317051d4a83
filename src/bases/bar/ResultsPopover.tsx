/*
 * Lets the user set how many rows a view may have, copy the rows or save them as CSV. The limit
 * goes out as an operation on the active view, and only Enter sends it. Copy and export both work
 * on `shown`, the rows as the bar has them, and both close the popover.
 */
import { errorText } from '../../bridge/hostErrors';
import { saveCsvFile } from '../../bridge/services/files';
import { TextButton } from '../../shared/controls/TextButton';
import { useFieldValue } from '../../shared/controls/useFieldValue';
import { copyToClipboard } from '../../shared/copyToClipboard';
import { closePopover } from '../../shared/popover/popoverState';
import { pluralize } from '../../shared/text/countTexts';
import { toast, toastError } from '../../shared/toast/toast';
import { viewSet } from '../baseHost';
import { BaseSettingRow } from './BaseSettingRow';
import { type BarState, viewName } from './barState';
import { resultsCsv, resultsTsv } from './resultTexts';

/** The limit of a view, and the ways to take its rows elsewhere. */
export function ResultsPopover({ bar }: { readonly bar: BarState }) {
  const { tab, shown } = bar;
  const rows = pluralize(shown.rows.length, 'row');
  const stored = String(tab.limit ?? '');

  // Text that is no whole number of 0 or more puts the stored limit back. `badInput` is asked
  // first because a number field reports unreadable text as '', which `Number` would turn into 0.
  // A field that was emptied on purpose also reads as 0, and 0 is sent as null, which means no
  // limit. With a limit of 10, typing 010 differs as text but not as a number, so nothing is sent.
  const applyLimit = (input: HTMLInputElement) => {
    const limit = Number(input.value);
    if (input.validity.badInput || !Number.isInteger(limit) || limit < 0) input.value = stored;
    else if (input.value !== stored && limit !== tab.limit) bar.onOps([viewSet(bar.active, 'limit', limit || null)]);
  };
  const copy = () => {
    void copyToClipboard(resultsTsv(shown), `Copied ${rows}`);
    closePopover();
  };
  // The popover closes before the save is awaited, so it doesn't stand open meanwhile. A null
  // location means there is nothing to announce, so no toast appears. An error of the save or of
  // building the text ends in a toast, which is why the caller may drop the promise.
  const exportCsv = async () => {
    closePopover();
    try {
      const location = await saveCsvFile(viewName(tab), resultsCsv(shown));
      if (location !== null) toast(`Exported ${rows} to ${location}`);
    } catch (error) {
      toastError(`Export failed: ${errorText(error)}`);
    }
  };

  return (
    <>
      <div class="orvu-popover-head">Results</div>
      <BaseSettingRow label="Limit">
        <input
          ref={useFieldValue(stored)}
          type="number"
          class="orvu-input mod-sm"
          min={0}
          step={1}
          enterKeyHint="done"
          disabled={!bar.editable}
          onKeyDown={({ key, currentTarget }) => key === 'Enter' && applyLimit(currentTarget)}
        />
      </BaseSettingRow>
      <p class="orvu-base-hint">0 shows every row. Enter applies it.</p>
      <div class="orvu-base-foot">
        <TextButton icon="copy" label="Copy to clipboard" mods="mod-ghost" onClick={copy} />
        <TextButton icon="file-down" label="Export CSV" mods="mod-ghost" onClick={() => void exportCsv()} />
      </div>
    </>
  );
}
