/*
 * Asks for a file while a pick is pending and hands the chosen path, or the cancelling, back to
 * the shared state. The host draws nothing without a pick; the dialog searches the vault and keeps
 * only the paths that fit what is needed.
 */
import { basePattern, imagePattern, sheetPattern } from '../../bridge/fileKind';
import { ChooserModal } from '../../shared/dialog/ChooserModal';
import { baseName } from '../../shared/pathParts';
import { fileIconOf } from '../../state/explorer/fileIcons';
import { answerFilePick, cancelFilePick, type FileNeed, pendingFilePick } from '../../state/fileChooser';
import { quickSwitcherSearch } from '../../state/quickSwitcher/fileSearch';

const shownRows = 60;

/**
 * /^/ matches every string, so 'path' takes any file. The patterns are reused for one path after
 * another, so none may have the g flag: `test` would then start where the last match ended.
 */
const patterns: Readonly<Record<FileNeed, RegExp>> = {
  path: /^/,
  image: imagePattern,
  sheet: sheetPattern,
  base: basePattern,
};

/** Draws the question for a file that `chooseFile` asks. */
export function FilePickerHost() {
  const pick = pendingFilePick.value;
  if (!pick) return null;
  // The pick is the key, so a new question gets a new dialog and not the search text of the last
  // one.
  return (
    <div class="orvu-file-picker">
      <FileChooserDialog key={pick} need={pick.need} onPick={answerFilePick} onClose={cancelFilePick} />
    </div>
  );
}

interface FileChooserProps {
  readonly need: FileNeed;
  readonly onPick: (path: string) => void;
  readonly onClose: () => void;
}

/** Lets people find one file of the vault by letters of its name. */
function FileChooserDialog({ need, onPick, onClose }: FileChooserProps) {
  // The full path is both the answer and the detail, which tells files of the same name apart.
  const find = (query: string) =>
    quickSwitcherSearch(query, shownRows, (path) => patterns[need].test(path)).map(({ path, kind }) => ({
      value: path,
      label: baseName(path),
      detail: path,
      icon: fileIconOf(path, kind),
    }));
  return (
    <ChooserModal title="Choose a file" searchLabel="Search files" find={find} onPick={onPick} onClose={onClose} />
  );
}
