import { pushMembers } from '../bridge/pushHubs';
import type { InitOptions, MountRequest } from '../bridge/records/page';
import { deliverWatchEvents } from '../bridge/vaultStore';
import { addCalendarFolder } from '../calendar/calendarFolders';
import { type CalendarSources, patchCalendarSources } from '../calendar/calendarState';
import { renderDiagrams } from '../editor/diagrams/keptDiagrams';
import type { PageStyle } from '../state/explorer/layoutFormat';
import { applyDeviceOverrides } from '../state/settings/deviceOverrides';
import { setCalendarHidden } from './calendarMembers';
import { command } from './editorCommands';
import { init, isInitialised } from './init';
import { insertFile } from './insertFile';
import { mount } from './mount';
import { revealHeading, viewState } from './noteView';
import { dismissOverlay } from './overlays';
import { explorerSnapshot, pageStyle, setCover, setPageStyle } from './pageMembers';
import { flush, resume, setEditable } from './saveMembers';
import { taskScopeList } from './taskScopes';

/** The host gives structured arguments as JSON text or as they are. Text that is no JSON fails back to the host. */
function fromHost<T>(argument: T | string): T {
  return typeof argument === 'string' ? JSON.parse(argument) : argument;
}

/** Members that work with the vault, and so need `init`. */
const contentController = {
  mount: (request: MountRequest | string) => mount(fromHost(request)),
  setEditable,
  resume,
  command,
  insertFile,
  renderDiagrams: async (sources: unknown) => renderDiagrams(fromHost(sources)),
  /** The lists of tasks with their counts, as JSON text. */
  taskScopes: () => JSON.stringify(taskScopeList()),
  revealHeading,
  pageStyle,
  setPageStyle: (path: string, style?: PageStyle | string | null) => setPageStyle(path, fromHost(style ?? null)),
  setCover,
  setCalendarSources: (sources: Partial<CalendarSources> | string) => patchCalendarSources(fromHost(sources)),
  setCalendarHidden: (names: unknown) => setCalendarHidden(fromHost(names)),
  createCalendarFolder: addCalendarFolder,
  dismissOverlay,
};

/** Members that tell of the open text. Before `init` they truly answer that there is none. */
const textMembers = { flush, viewState };

/** Fails with a line for the host when a member is called too early. */
function requireController(member: string): void {
  if (!isInitialised()) throw new Error(`orvuContent.${member}: init has not run`);
}

function afterInit<Members extends Record<string, (...args: never[]) => unknown>>(table: Members): Members {
  const guarded = Object.entries(table).map(([name, member]) => [
    name,
    (...args: never[]) => {
      requireController(name);
      return member(...args);
    },
  ]);
  return Object.fromEntries(guarded);
}

/** Everything that the host can ask of the page. The host finds it as the global `orvuContent`. */
export const orvuContent = Object.freeze({
  init: (options: InitOptions | string) => init(fromHost(options)),
  /** Takes the place of all overrides before, those that `init` brought included. */
  setDeviceOverrides: (overrides: unknown) => applyDeviceOverrides(fromHost(overrides)),
  /** Changed files. Before `init` nobody has read any. */
  applyWatchEvents(batch: unknown) {
    if (isInitialised()) deliverWatchEvents(typeof batch === 'string' ? batch : JSON.stringify(batch));
  },
  ...textMembers,
  explorerSnapshot,
  ...afterInit(contentController),
  ...pushMembers,
});
