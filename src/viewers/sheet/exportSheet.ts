import type { SheetExportFormat } from '../../bridge/records/sheets';
import { vaultStore } from '../../bridge/vaultStore';
import { pluralize } from '../../shared/text/countTexts';
import { toast, toastIfFails } from '../../shared/toast/toast';
import { type SheetOps, toastSheetFailure } from './sheetEdits';

export const sheetExportFormats: readonly { readonly label: string; readonly format: SheetExportFormat }[] = [
  { label: 'Comma-separated (.csv)', format: 'csv' },
  { label: 'Tab-separated (.tsv)', format: 'tsv' },
  { label: 'Excel workbook (.xlsx)', format: 'xlsx' },
  { label: 'Markdown table (.md)', format: 'md' },
];

/** Writes the worksheet beside its file, in place of an earlier export. */
export function exportSheet({ path, tab }: SheetOps, format: SheetExportFormat): void {
  const target = `${path.replace(/\.[^./]+$/, '')}.export.${format}`;
  toastIfFails(() => {
    vaultStore().write(target, vaultStore().sheetExport(path, tab.name, format), null);
    toast(`Exported ${target}`);
  }, toastSheetFailure);
}

/** Has the host write each worksheet as a sheet that can be edited. */
export function convertWorkbook(path: string): void {
  toastIfFails(
    () => toast(`Wrote ${pluralize(vaultStore().sheetConvert(path, false).length, 'sheet')}`),
    toastSheetFailure,
  );
}
