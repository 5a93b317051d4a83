import { useState } from 'preact/hooks';
import { valueTexts } from '../../bridge/frontmatterValues';
import { readMeta } from '../../bridge/indexLookups';
import { filePathSet, vaultFilePaths } from '../../bridge/vaultTree';
import { useRefusedText } from '../../shared/controls/useRefusedText';
import { keepFocus } from '../../shared/focus';
import { Icon } from '../../shared/icons/Icon';
import { isImeKey } from '../../shared/keyboard';
import { linkTarget } from '../../shared/text/linkText';
import { searchKey } from '../../shared/text/searchKey';
import { openNote, openTarget } from '../../state/navigate';
import { resolveLinkTarget, wikilinkTo } from '../../state/vault/linkTargets';
import type { FoundType } from '../../state/vault/propertyTypes';
import { OpeningChip } from './OpeningChip';
import type { PropertyEditorProps } from './propertyField';
import { Suggestions } from './Suggestions';

const pathSuggestionLimit = 20;

const holdsLinks = (type: FoundType) => type === 'link' || type === 'links';

/** What was typed, as the property of the note `path` holds it. No tag has a comma, so one parts them. */
function itemsIn(typed: string, type: FoundType, path: string): readonly string[] {
  if (type === 'tags') return typed.split(',').flatMap((tag) => tag.trim().replace(/^#/, '') || []);
  const text = typed.trim();
  if (text === '') return [];
  if (!holdsLinks(type) || text.startsWith('[[')) return [text];
  return [filePathSet.peek().has(text) ? wikilinkTo(text, path, text) : `[[${linkTarget(text)}]]`];
}

/** Lists, tags and links: a chip for each item, and a field for one more. */
export function ListEditor({ path, propKey, value, options, effective: { type }, onWrite }: PropertyEditorProps) {
  const [typed, setTyped] = useState('');
  const refused = useRefusedText();
  const items = valueTexts(value);
  // A file may hold several links where one is declared: taking one out keeps the others.
  const write = (list: readonly string[]) =>
    onWrite(list.length > (type === 'link' ? 1 : 0) ? list : (list[0] ?? null));
  /** Another device may have changed the list since it was drawn. */
  const itemsNow = () => {
    const meta = readMeta(path);
    return meta ? valueTexts(meta.frontmatter[propKey] ?? { t: 'null' }) : items;
  };
  const add = (field: HTMLInputElement) => {
    const present = itemsNow();
    const added = itemsIn(field.value, type, path).filter((item) => !present.includes(item));
    const isWritten = added.length === 0 || write([...present, ...new Set(added)]);
    refused.current = isWritten ? '' : field.value;
    if (!isWritten) return;
    // At once: the field may lose the focus before it is rendered again.
    field.value = '';
    setTyped('');
  };
  const remove = (item: string) => {
    const present = itemsNow();
    if (present.includes(item)) write(present.toSpliced(present.indexOf(item), 1));
  };
  const listId = `orvu-prop-opts-${propKey}`;
  const suggested =
    options.length === 0 && holdsLinks(type) ? pathsWith(typed) : options.filter((option) => !items.includes(option));

  return (
    <>
      {items.map((item, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a list may hold an item twice
        <ItemChip key={`${index} ${item}`} {...{ item, type, path }} onRemove={() => remove(item)} />
      ))}
      {(type !== 'link' || items.length === 0) && (
        <input
          type="text"
          class="orvu-input mod-sm"
          aria-label={`Add to ${propKey}`}
          placeholder={items.length === 0 ? 'Empty' : 'Add'}
          autocapitalize="off"
          enterkeyhint="done"
          list={suggested.length > 0 ? listId : undefined}
          onInput={(event) => setTyped(event.currentTarget.value)}
          onBlur={(event) => add(event.currentTarget)}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || isImeKey(event)) return;
            event.preventDefault();
            add(event.currentTarget);
          }}
        />
      )}
      <Suggestions id={listId} texts={suggested} />
    </>
  );
}

function pathsWith(typed: string): readonly string[] {
  const text = searchKey(typed.trim());
  if (text === '') return [];
  return vaultFilePaths.value.filter((path) => searchKey(path).includes(text)).slice(0, pathSuggestionLimit);
}

interface ItemChipProps {
  readonly item: string;
  readonly type: FoundType;
  /** Of the note. */
  readonly path: string;
  /** Absent where the list is only read. */
  readonly onRemove?: () => void;
}

/** An item of a list. Links and tags lead to what they name. */
export function ItemChip({ item, type, path, onRemove }: ItemChipProps) {
  const label = holdsLinks(type) ? linkTarget(item) : item;
  const content = (
    <>
      <span class="orvu-chip-label" dir="auto">
        {label}
      </span>
      {onRemove && (
        <button
          type="button"
          class="orvu-chip-remove"
          title={`Remove ${label}`}
          onMouseDown={keepFocus}
          onClick={onRemove}
        >
          <Icon name="x" size={13} />
        </button>
      )}
    </>
  );
  if (holdsLinks(type)) {
    return (
      <OpeningChip title={`Open ${label}`} onOpen={() => openNote(resolveLinkTarget(label, path) ?? label)}>
        {content}
      </OpeningChip>
    );
  }
  if (type !== 'tags') return <span class="orvu-chip">{content}</span>;
  return (
    <OpeningChip title={`Search tag:${item}`} onOpen={() => openTarget('search', `tag:${item}`)}>
      {content}
    </OpeningChip>
  );
}
