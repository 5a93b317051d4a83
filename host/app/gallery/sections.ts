import type { GallerySection } from './section';
import { baseSections } from './sections/bases';
import { blockSections } from './sections/blocks';
import { boardControlSections } from './sections/boardControls';
import { boardSections } from './sections/boards';
import { calendarSections } from './sections/calendar';
import { chartSections } from './sections/charts';
import { controlSections } from './sections/controls';
import { diagramSections } from './sections/diagrams';
import { dialogSections } from './sections/dialogs';
import { dictationSections } from './sections/dictation';
import { editorSections } from './sections/editor';
import { iconSections } from './sections/icons';
import { listSections } from './sections/lists';
import { lookSections } from './sections/look';
import { mailSections } from './sections/mail';
import { mediaSections } from './sections/media';
import { meetingListSections } from './sections/meetingLists';
import { meetingViewSections } from './sections/meetingView';
import { overlaySections } from './sections/overlays';
import { pageComponentSections } from './sections/pageComponents';
import { presenceSections } from './sections/presence';
import { propertySections } from './sections/properties';
import { renderedNoteSections } from './sections/renderedNote';
import { sharingSections } from './sections/sharing';
import { sheetSections } from './sections/sheets';
import { taskMarkSections } from './sections/taskMarks';
import { taskSections } from './sections/tasks';
import { widgetSections } from './sections/widgets';

/** Everything on show. A folder with something to see has a file in `sections/`, and its rows stand here. */
export const gallerySections: readonly GallerySection[] = [
  ...controlSections,
  ...blockSections,
  ...listSections,
  ...overlaySections,
  ...dialogSections,
  ...iconSections,
  ...taskMarkSections,
  ...calendarSections,
  ...propertySections,
  ...taskSections,
  ...editorSections,
  ...widgetSections,
  ...renderedNoteSections,
  ...boardSections,
  ...boardControlSections,
  ...diagramSections,
  ...chartSections,
  ...mediaSections,
  ...sheetSections,
  ...presenceSections,
  ...baseSections,
  ...sharingSections,
  ...mailSections,
  ...meetingListSections,
  ...meetingViewSections,
  ...dictationSections,
  ...pageComponentSections,
  ...lookSections,
];
