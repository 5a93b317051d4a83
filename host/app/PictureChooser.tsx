/*
 * Shows a dialog while `pictureQuestion` holds a question, and gives the chosen path to that
 * question's `use`. A picture of the vault is answered with its path at once, while one of the
 * device is imported first and answered with the path of the copy. Both ways end in `answer`.
 */
import { useState } from 'preact/hooks';
import { Modal } from '../../src/shared/dialog/Modal';
import { Icon } from '../../src/shared/icons/Icon';
import { chosenFile } from './bridge/pickedFiles';
import { tellFailure } from './failures';
import { searchFiles } from './fileRows';
import { fileAddress } from './hostRoute';
import { listedFiles } from './listState';
import { closePictureQuestion, importPicture, pictureQuestion } from './pictureChoice';
import { routeOf } from './routes';
import { useSession } from './useSession';

/**
 * Limits how many matches are drawn: of 200, the first 60 appear, and a narrower search brings up
 * the others.
 */
const shownPictures = 60;

/** Asks for a picture: one of the vault, or one of the device, which is copied into it. */
export function PictureChooser() {
  const question = pictureQuestion.value;
  if (!question) return null;

  const answer = (path: string) => {
    // A copy takes a moment, in which the question may have been taken back.
    if (pictureQuestion.peek() !== question) return;
    // Closed before `use` runs, so the dialog is gone even if that throws, and a question that
    // `use` might ask isn't closed by mistake.
    closePictureQuestion();
    try {
      question.use(path);
    } catch (error) {
      tellFailure(error);
    }
  };
  const answerFromDevice = async () => {
    const file = await chosenFile('image/*');
    // Without a file the question stays open. A failed import does too, as `answer` is then never
    // reached.
    if (file) answer(await importPicture(file));
  };

  const fromDevice = (
    <button type="button" class="orvu-btn" onClick={() => void answerFromDevice().catch(tellFailure)}>
      <Icon name="plus" />
      From this device…
    </button>
  );
  return (
    <Modal title={question.title} size="wide" foot={fromDevice} onClose={closePictureQuestion}>
      <VaultPictures onPick={answer} />
    </Modal>
  );
}

function VaultPictures({ onPick }: { readonly onPick: (path: string) => void }) {
  const session = useSession();
  const [query, setQuery] = useState('');
  // Filtered before the cut to `shownPictures`, so other files don't use up places.
  const pictures = searchFiles(listedFiles.value, query).filter(({ p, d, k }) => !d && k === 'asset' && isPicture(p));
  return (
    <div class="phone-picture-chooser">
      <label class="orvu-field">
        <Icon name="search" />
        <input
          class="orvu-input"
          type="search"
          placeholder="Search pictures"
          aria-label="Search pictures"
          dir="auto"
          value={query}
          onInput={({ currentTarget }) => setQuery(currentTarget.value)}
        />
      </label>
      {pictures.length === 0 && <p class="phone-remark">No picture in the file list matches.</p>}
      <div class="phone-pictures">
        {pictures.slice(0, shownPictures).map(({ p: path, n: name }) => (
          <button key={path} type="button" title={path} onClick={() => onPick(path)}>
            {session && <img src={fileAddress(session, path)} alt="" loading="lazy" decoding="async" />}
            <span dir="auto">{name}</span>
          </button>
        ))}
      </div>
    </div>
  );
}

function isPicture(path: string): boolean {
  // `routeOf` decides what a path opens as, so the chooser offers just what the app would show on
  // its image screen.
  const route = routeOf({ target: path, kind: 'note' });
  return route.kind === 'screen' && route.surface === 'image';
}
