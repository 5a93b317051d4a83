import { useMemo, useState } from 'preact/hooks';
import { errorText, withoutKinds } from '../../bridge/hostErrors';
import { noteMeta } from '../../bridge/indexLookups';
import { vaultStore } from '../../bridge/vaultStore';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import { splitFrontmatter } from '../../shared/text/frontmatterText';
import { withFallback } from '../../shared/withFallback';
import { inputDraft, setInputDraft } from '../../state/inputDrafts';
import { changeNote } from './changeNote';

interface RawYamlEditorProps {
  readonly path: string;
  /** Of the note. Until something is typed here, the block is read again when it changes. */
  readonly hash: string;
  readonly reason: string;
  readonly kind: 'unsupported' | 'error';
  readonly onDone: () => void;
}

/** The YAML as it was when the editing began, and as it is now. */
interface Draft {
  readonly original: string;
  readonly yaml: string;
}

/** What was typed and neither saved nor cancelled. */
function keptDraft(path: string): Draft | null {
  const yaml = inputDraft(`yaml:${path}`);
  return yaml === '' ? null : { original: inputDraft(`yamlBefore:${path}`), yaml };
}

function keepDraft(path: string, draft: Draft | null): void {
  setInputDraft(`yaml:${path}`, draft?.yaml ?? '');
  setInputDraft(`yamlBefore:${path}`, draft?.original ?? '');
}

/** Puts the edited YAML in place of the block that it was made from, and leaves every other byte as it is now. */
function saveBlock(path: string, { original, yaml }: Draft): void {
  // The hash first: a change between the two questions then fails the write.
  const hash = noteMeta(path)?.hash ?? '';
  const note = splitFrontmatter(vaultStore().readText(path));
  if (!note) throw new Error('This note does not start with a frontmatter block.');
  if (note.yaml !== original) {
    throw new Error('The frontmatter was changed elsewhere meanwhile. Cancel to see it as it is now.');
  }
  const ended = yaml === '' || yaml.endsWith('\n') ? yaml : `${yaml}\n`;
  // A text area knows only line feeds.
  const block = note.open.endsWith('\r\n') ? ended.replace(/\r?\n/g, '\r\n') : ended;
  vaultStore().write(path, note.open + block + note.close + note.body, hash);
}

/** The properties as text, for a block that can't be edited key by key. */
export function RawYamlEditor({ path, hash, reason, kind, onDone }: RawYamlEditorProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the hash stands for the file
  const stored = useMemo(
    () => withFallback(() => splitFrontmatter(vaultStore().readText(path))?.yaml ?? '', ''),
    [path, hash],
  );
  const [edited, setEdited] = useState(() => keptDraft(path));
  const [error, setError] = useState<string | null>(null);
  const draft = edited ?? { original: stored, yaml: stored };
  const change = (yaml: string) => {
    const changed = { ...draft, yaml };
    keepDraft(path, changed);
    setEdited(changed);
  };
  const end = () => {
    keepDraft(path, null);
    setEdited(null);
    setError(null);
    onDone();
  };
  const save = () => {
    try {
      changeNote(path, () => saveBlock(path, draft));
      end();
    } catch (failure) {
      setError(withoutKinds(errorText(failure)));
    }
  };

  return (
    <div class={`orvu-props mod-${kind}`}>
      <div class="orvu-props-head">
        <Icon name="braces" />
        <span>Raw YAML</span>
        <span class="orvu-spacer" />
        <TextButton label="Cancel" mods="mod-ghost" onClick={end} />
        <TextButton label="Save" mods="mod-primary" onClick={save} />
      </div>
      <p class="orvu-props-diag">{reason}</p>
      <textarea
        class="orvu-textarea"
        aria-label="Frontmatter YAML"
        spellcheck={false}
        autocapitalize="off"
        rows={Math.min(24, Math.max(4, draft.yaml.split('\n').length + 1))}
        value={draft.yaml}
        onInput={(event) => change(event.currentTarget.value)}
      />
      {error !== null && (
        <p class="orvu-props-diag" role="alert">
          {error}
        </p>
      )}
    </div>
  );
}
