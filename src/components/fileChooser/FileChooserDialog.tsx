import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { basePattern, imagePattern, sheetPattern } from '../../bridge/fileKind';
import { Modal } from '../../shared/dialog/Modal';
import { Icon } from '../../shared/icons/Icon';
import { isImeKey } from '../../shared/isImeKey';
import { baseName } from '../../shared/pathParts';
import { fileIconOf } from '../../state/explorer/fileIcons';
import { answerFilePick, cancelFilePick, type FileNeed, pendingFilePick } from '../../state/fileChooser';
import { quickSwitcherSearch } from '../../state/quickSwitcher/fileSearch';

const shownRows = 60;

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
  const [query, setQuery] = useState('');
  const field = useRef<HTMLInputElement>(null);
  // At once, while the press that opened the dialog still lets the keyboard appear.
  useLayoutEffect(() => field.current?.focus(), []);
  const rows = quickSwitcherSearch(query.trim(), shownRows, (path) => patterns[need].test(path));

  const onKeyDown = (event: KeyboardEvent) => {
    const [best] = rows;
    if (event.key !== 'Enter' || isImeKey(event) || !best) return;
    event.preventDefault();
    onPick(best.path);
  };

  return (
    <Modal title="Choose a file" size="wide" onClose={onClose}>
      <div class="orvu-file-search">
        <label class="orvu-field">
          <Icon name="search" />
          <input
            ref={field}
            class="orvu-input mod-search"
            type="search"
            placeholder="Search files"
            aria-label="Search files"
            dir="auto"
            autocomplete="off"
            spellcheck={false}
            enterkeyhint="done"
            value={query}
            onInput={({ currentTarget }) => {
              setQuery(currentTarget.value);
              currentTarget.closest('.orvu-modal-body')?.scrollTo(0, 0);
            }}
            onKeyDown={onKeyDown}
          />
        </label>
      </div>
      <div class="orvu-list">
        {rows.length === 0 && <p class="orvu-hint">Nothing matches.</p>}
        {rows.map(({ path, kind }) => (
          <button key={path} type="button" class="orvu-list-row" onClick={() => onPick(path)}>
            <Icon name={fileIconOf(path, kind)} class="orvu-type-icon" />
            <span class="orvu-row-label" dir="auto">
              {baseName(path)}
              <span class="orvu-list-sub">{path}</span>
            </span>
          </button>
        ))}
      </div>
    </Modal>
  );
}
