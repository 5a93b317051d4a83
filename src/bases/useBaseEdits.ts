import { useCallback, useState } from 'preact/hooks';
import { errorText, frontmatterErrorReason } from '../bridge/hostErrors';
import type { BaseEditOp, BaseResult, FilterLeaf } from '../bridge/records/bases';
import type { PropertyValue } from '../bridge/records/vault';
import { noteWritten } from '../bridge/vaultChanges';
import { vaultStore } from '../bridge/vaultStore';
import { vaultError } from '../bridge/vaultTree';
import { bringBack, changeNote } from '../components/properties/changeNote';
import { dirName } from '../shared/pathParts';
import { popoverOpen } from '../shared/popover/popoverState';
import { toast, toastError } from '../shared/toast/toast';
import { withFallback } from '../shared/withFallback';
import { newNoteWithProperties } from '../state/files/createFiles';
import { openNote } from '../state/navigate';
import { expectNote } from '../state/noteArrival';
import { setNoteProperty } from '../state/tasks/taskStatus';
import { type BaseSpec, basePathOf, evaluateBase, updateBaseFile, updateBaseSource } from './baseHost';
import type { WriteCell } from './layoutProps';
import { filterDefaults } from './newNoteProperties';

/** Why the last change was not made. */
export interface BaseAlert {
  readonly tone: 'danger' | 'warning';
  readonly title: string;
  readonly body: string;
}

/** Writes the new source of a base into its note. Null when that worked, else the reason. */
export type WriteSource = (source: string) => string | null;

/** What the edits replace, of a base as it was read. */
function replacedBy(ops: readonly BaseEditOp[], { tabs, file_filters, formula_exprs }: BaseResult): string {
  return JSON.stringify(
    ops.map((op) => {
      if ('view' in op) return tabs[op.view];
      return op.op === 'fileFilters' ? file_filters : 'name' in op && formula_exprs.find(([name]) => name === op.name);
    }),
  );
}

/** Views have no ids: an edit made of what another device has changed since could hit any of them. */
function isOutdated(path: string, ops: readonly BaseEditOp[], seen: BaseResult): boolean {
  const now = evaluateBase(path, null, 0);
  return 'result' in now && replacedBy(ops, now.result) !== replacedBy(ops, seen);
}

function editFile(path: string, ops: readonly BaseEditOp[], seen: BaseResult): BaseAlert | null {
  if (isOutdated(path, ops, seen)) {
    noteWritten();
    const body = 'It has changed meanwhile, here or on another device. Look at it and try again.';
    return { tone: 'warning', title: `${path} was not changed`, body };
  }
  const before = withFallback(() => vaultStore().readText(path), null);
  const body = updateBaseFile(path, ops);
  if (body !== null) return { tone: 'danger', title: `${path} was not changed`, body };
  noteWritten(path);
  const [first] = ops;
  if (before !== null && first?.op === 'formulaRemove' && !ops.some(({ op }) => op === 'formulaSet')) {
    const after = vaultStore().readText(path);
    toast(`Removed ${first.name}`, { label: 'Undo', run: () => bringBack(path, before, after) });
  }
  return null;
}

function editSource(source: string, ops: readonly BaseEditOp[], onSource: WriteSource): BaseAlert | null {
  const answer = updateBaseSource(source, ops);
  const body = 'failure' in answer ? answer.failure : answer.result === null ? null : onSource(answer.result);
  return body === null ? null : { tone: 'danger', title: 'This block was not changed', body };
}

function writeProperty(path: string, key: string, value: PropertyValue): BaseAlert | null {
  try {
    changeNote(path, () => setNoteProperty(path, key, value));
    return null;
  } catch (error) {
    const text = errorText(error);
    const title = `${path} was not changed`;
    if (!text.startsWith('ORVU_FM_UNSUPPORTED')) return { tone: 'danger', title, body: text };
    const body = `Its frontmatter cannot be edited one key at a time: ${frontmatterErrorReason(text)}. Open the note and edit the block directly — nothing was written.`;
    return { tone: 'warning', title, body };
  }
}

/** All that a base view writes. Each change answers whether it was made, and sets or clears the alert. */
export function useBaseEdits(spec: BaseSpec, thisPath: string | null, onSource: WriteSource | undefined) {
  const [alert, setAlert] = useState<BaseAlert | null>(null);
  const path = basePathOf(spec);
  const report = useCallback((failure: BaseAlert | null) => {
    setAlert(failure);
    // The editor that asked for the change lies over the alert.
    if (failure && popoverOpen.peek()) toastError(`${failure.title}: ${failure.body}`);
    return failure === null;
  }, []);
  // Rows of a table are drawn anew when this changes.
  const onWrite = useCallback<WriteCell>((note, key, value) => report(writeProperty(note, key, value)), [report]);
  return {
    alert,
    dismiss: () => setAlert(null),
    warn: useCallback((title: string, body: string) => setAlert({ tone: 'warning', title, body }), []),
    onWrite,
    /** `seen` is the base that the edits were made of. */
    onOps(ops: readonly BaseEditOp[], seen: BaseResult): boolean {
      if (path !== null) return report(editFile(path, ops, seen));
      return onSource !== undefined && report(editSource(spec, ops, onSource));
    },
    /** Opens the new note, and answers its path; null when there is none. */
    onNew(conditions: readonly FilterLeaf[], extra: Readonly<Record<string, PropertyValue>>): string | null {
      const { folder, properties } = filterDefaults(conditions);
      const note = newNoteWithProperties(folder ?? dirName(thisPath ?? path ?? ''), { ...properties, ...extra });
      const body = vaultError.peek() ?? 'The vault refused the write.';
      report(note === null ? { tone: 'danger', title: 'No note was created', body } : null);
      if (note === null) return null;
      noteWritten(note);
      expectNote({ path: note, writeAt: 'start' });
      openNote(note);
      return note;
    },
  };
}
