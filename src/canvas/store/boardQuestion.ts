import { readVersion } from '../../editor/autosave/fileVersion';
import { EarlyQuestion } from '../../state/vault/EarlyQuestion';

/** What the file of a board holds as the board is opened. Notes ask for those that come into sight next. */
export const boardQuestion = new EarlyQuestion((path: string) => readVersion(path));
