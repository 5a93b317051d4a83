import { baseMethods } from './bases/baseMethods';
import { boardMethods } from './boards/boardMethods';
import { bundleMethods } from './bundleMethods';
import { calendarMethods } from './calendar/calendarMethods';
import { systemCalendarMethods } from './calendar/systemCalendars';
import { chartMethods } from './charts/chartMethods';
import { diagramMethods } from './diagrams/diagramMethods';
import { fileMethods } from './files/fileMethods';
import type { MethodTable } from './host';
import type { HostContext } from './hostContext';
import { indexMethods } from './index/indexMethods';
import { linkPreviewMethods } from './linkPreviews';
import { accountMethods } from './live/accountMethods';
import { roomMethods } from './live/roomMethods';
import { mailMethods } from './mail/mailMethods';
import { renderMethods } from './render/renderMethods';
import { searchMethods } from './search/searchNotes';
import { sheetMethods } from './sheets/sheetMethods';
import { taskMethods } from './tasks/taskMethods';
import { voiceMethods } from './voice/voiceMethods';

/** One line for each area of the host. No two tables hold the same name. */
export const areas: readonly ((context: HostContext) => MethodTable)[] = [
  fileMethods,
  indexMethods,
  taskMethods,
  calendarMethods,
  systemCalendarMethods,
  renderMethods,
  bundleMethods,
  linkPreviewMethods,
  diagramMethods,
  chartMethods,
  baseMethods,
  boardMethods,
  sheetMethods,
  mailMethods,
  voiceMethods,
  accountMethods,
  roomMethods,
  searchMethods,
];
