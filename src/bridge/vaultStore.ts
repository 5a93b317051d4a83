import { base64ToBytes, bytesToBase64 } from './base64';
import { callHost } from './hostCall';
import { requestHost } from './hostRequest';
import { methodProxy } from './methodProxy';
import type { BaseEditOp, BaseResult, QueryResult } from './records/bases';
import type { BoardOpsResult } from './records/boards';
import type { CalendarItem, DailyNote, DatedNote, Day } from './records/calendar';
import type { PropertySchema, ReservedProperty, TaskVocabulary } from './records/schema';
import type { CellEdit, SheetBook, SheetExportFormat, SheetStructuralEdit } from './records/sheets';
import type { StatusChangeResult, TaskActivityEntry } from './records/tasks';
import type {
  DesignSystem,
  NoteMeta,
  PageLook,
  PropertyProblem,
  PropertyValue,
  ReconcileResult,
  ThumbInfo,
  VaultConfig,
  VaultEntry,
} from './records/vault';
import { currentVault } from './vaultSettings';

/**
 * The host's vault: files, index, rendering. Every method blocks the page until the host has answered, and throws the
 * host's text when it refuses. Paths are relative to the vault; "" is its root.
 */
export interface VaultStore {
  // Files
  /** Of a file or a folder. */
  exists(path: string): boolean;
  /** The exact text. Fails for a missing file and for one that is not UTF-8. */
  readText(path: string): string;
  read(path: string): Uint8Array<ArrayBuffer>;
  /**
   * Writes only over the expected version: the hash that the file should have now, "" for a file that should not be
   * there yet, null to write in any case. Otherwise fails with "ORVU_CONFLICT…". Missing folders are made.
   */
  write(path: string, content: string | Uint8Array, expectedHash: string | null): { readonly hash: string };
  createDir(path: string): void;
  /** A file, or a folder with all it holds. Fails when something else stands at the new path. */
  movePath(from: string, to: string): void;
  /** Answers where the file or folder lies now. */
  trash(path: string): string;
  tree(): readonly VaultEntry[];
  stats(): { readonly notes: number };
  attachmentsDir(): string;
  templatesDir(): string;
  vaultConfig(): VaultConfig;
  /** Keeps a text in a new file beside `path` and answers its path. "editor": the user's text, "external": the disk's. */
  conflictSidecar(path: string, text: string, hash: string, origin: 'editor' | 'external'): string;
  /** How an edited text and a changed file go together; `base` is what both come from. */
  reconcile(
    path: string,
    base: string,
    mine: string,
    theirs: string,
    diskIsNewer: boolean,
    origin: 'external',
  ): ReconcileResult;
  thumbLookup(path: string): ThumbInfo;
  thumbPut(name: string, bytes: Uint8Array): void;
  /** Settles when the index agrees with the disk. `full` reads every file again. */
  reindex(options?: { readonly full?: boolean }): Promise<void>;
  reindexPath(path: string): void;
  /** The one listener of changed files, given the JSON text of each batch. A new one takes the old one's place. */
  watch(listener: (batch: string) => void): { close(): void };

  // Index
  meta(path: string): NoteMeta | null;
  /** Aligned with the paths. */
  metaBatch(paths: readonly string[]): readonly (NoteMeta | null)[];
  backlinks(path: string): readonly { readonly from: string }[];
  /** The path that a link text means, without brackets, "#…" and "|…". */
  resolveTarget(target: string): string | null;
  schema(): PropertySchema;
  /** Most used first. */
  tags(): readonly (readonly [name: string, count: number])[];
  /** Path to the text in the property `type`. */
  typeIndex(): Readonly<Record<string, string>>;
  reservedProperties(): readonly ReservedProperty[];
  propertySurvey(key: string, limit: number): { readonly total: number; readonly paths: readonly string[] };
  check(path: string): readonly PropertyProblem[];
  checkAll(): Promise<unknown>;
  taskVocabulary(): TaskVocabulary;
  taskPaths(): readonly string[];
  designSystems(): readonly DesignSystem[];
  designSystemFor(path: string): DesignSystem | null;
  pageLook(path: string): PageLook | null;
  calendarItems(from: Day, to: Day, ignoredKeys: readonly string[]): readonly CalendarItem[];
  notesInRange(from: Day, to: Day): readonly DatedNote[];
  dailyNote(day: Day, create: boolean): DailyNote;
  /** The day that a path is the daily note of. */
  dailyDate(path: string): Day | null;
  activityRead(id: string): readonly TaskActivityEntry[];
  activityComment(id: string, text: string): void;

  // Frontmatter
  /** Changes one key and leaves the rest of the file as it is. Null removes the key. */
  propSet(path: string, key: string, value: PropertyValue): void;
  propRemove(path: string, key: string): void;
  setTaskStatus(path: string, status: string, today: Day): StatusChangeResult;
  /** Keeps the time of day. The last argument of this and the next method is always null. */
  setDateProp(path: string, key: string, day: Day, extra: null): void;
  setEventTimes(path: string, start: string, end: string, allDay: boolean, extra: null): void;
  /** The leading block of a new note in a folder, or "". */
  seedFrontmatter(folder: string): string;
  expandTemplate(text: string, title: string): string;

  // Rendering
  render(path: string): string;
  /** Loose Markdown, with links as if it stood in the note at `path`. */
  renderText(text: string, path: string): string;
  query(source: string): QueryResult;
  chartHtml(source: string, notePath: string): string;
  diagramHtml(source: string): string;
  diagramPut(source: string, light: string, dark: string, width: number, height: number): void;
  /** `spec` is the path of a base or, with a line break in it, its source. */
  base(spec: string, thisPath: string | null, view: number): BaseResult;
  baseUpdate(path: string, edits: readonly BaseEditOp[]): void;
  baseUpdateSource(source: string, edits: readonly BaseEditOp[]): string;

  // Boards; documents and operations are JSON texts
  canvasFormat(document: string): string;
  /** Writes a new board of a note and what it is linked with. `request` is `{from_note, depth}`. */
  canvasFromNotes(path: string, request: string, expectedHash: ''): void;
  canvasOps(document: string, operations: string, extra: null): BoardOpsResult;
  /** A picture of the board; with `capture` a whole page around it. */
  canvasStatic(document: string, path: string, extra: null, capture: boolean): string;
  canvasSvg(document: string, path: string): string;
  canvasToMarkdown(document: string): string;

  // Sheets
  sheet(path: string): SheetBook;
  sheetSetMany(path: string, tab: string, edits: readonly CellEdit[], hash: string | null): void;
  sheetStructural(path: string, tab: string, edit: SheetStructuralEdit, index: number, hash: string | null): void;
  sheetShiftRefs(formula: string, rows: number, columns: number): string;
  sheetExport(path: string, tab: string, format: SheetExportFormat): Uint8Array<ArrayBuffer>;
  /** Answers the paths of the new sheets. */
  sheetConvert(path: string, extra: false): readonly string[];
}

let store: VaultStore | null = null;
let watchListener: ((batch: string) => void) | null = null;

/** The open vault's store. Fails with "no vault in this window" when there is none. */
export function vaultStore(): VaultStore {
  if (!currentVault()) throw new Error('no vault in this window');
  store ??= methodProxy<VaultStore>((name) => ownMethods.get(name) ?? hostMethod(name));
  return store;
}

/** Hands a batch of `WatchEvent`s, as JSON text, to the listener of `watch`. */
export function deliverWatchEvents(batch: string): void {
  watchListener?.(batch);
}

/** Methods that are no plain calls to the host. */
const ownMethods: ReadonlyMap<string, unknown> = new Map<string, unknown>([
  ['reindex', (options?: { readonly full?: unknown }) => requestHost('host.rescan', [options?.full === true])],
  ['checkAll', async (...args: unknown[]) => callHost('checkAll', args)],
  [
    'watch',
    (listener: (batch: string) => void) => {
      watchListener = listener;
      return {
        close() {
          watchListener = null;
        },
      };
    },
  ],
]);

const answersBytes: ReadonlySet<string> = new Set(['read', 'sheetExport']);

function hostMethod(name: string): (...args: unknown[]) => unknown {
  return (...args) => {
    const answer = callHost(name, args.map(sendable));
    return answersBytes.has(name) && typeof answer === 'string' ? base64ToBytes(answer) : answer;
  };

  /** Only the content of `write` may be text or bytes, so bytes are marked there. */
  function sendable(argument: unknown, index: number): unknown {
    if (!(argument instanceof Uint8Array)) return argument;
    const base64 = bytesToBase64(argument);
    return name === 'write' && index === 1 ? { base64 } : base64;
  }
}
