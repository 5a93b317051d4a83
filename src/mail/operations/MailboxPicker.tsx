/*
 * Shows a popover with a search field over a list of mailboxes, steered by keyboard or pointer,
 * and hands the chosen one to `onPick`. On every render the typed text is cleaned and turned into
 * a list of options, each carrying its own action. Existing mailboxes are passed on at once, while
 * the option to create one goes through `createMailFolder`, which calls `onPick` later, once the
 * new folder is there.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks';
import type { Mailbox } from '../../bridge/records/mail';
import { classNames } from '../../shared/classNames';
import { Icon } from '../../shared/icons/Icon';
import { isImeKey } from '../../shared/keyboard';
import { closePopover, openPopover } from '../../shared/popover/popoverState';
import { searchKey } from '../../shared/text/searchKey';
import { mailboxesOf } from '../viewKeys';
import { createMailFolder, findMailbox, type MailboxMode, pickableMailboxes } from './mailboxChoices';

interface MailboxPickerProps {
  readonly account: string;
  readonly mode: MailboxMode;
  readonly onPick: (mailbox: Mailbox) => void;
}

interface Option {
  readonly icon: string;
  readonly label: string;
  readonly run: () => void;
}

const titles = { label: 'Label', move: 'Move to' } as const;
const arrowSteps: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** As a host keeps it: without blanks and slashes at its ends. */
const folderPath = (text: string) => text.replace(/^[\s/]+|[\s/]+$/g, '');

/**
 * Builds the rows for the cleaned text. Matching is done on the whole path, so typing the name of
 * a parent folder also lists what lies beneath it.
 */
function optionsFor(mailboxes: readonly Mailbox[], text: string, { account, onPick }: MailboxPickerProps): Option[] {
  const options = mailboxes
    .filter(({ path }) => searchKey(path).includes(searchKey(text)))
    .map((mailbox) => ({
      icon: mailbox.kind === 'folder' ? 'folder' : 'tag',
      label: mailbox.path,
      run: () => onPick(mailbox),
    }));
  // Creation is offered only for a name not yet in the list. `findMailbox` ignores letter case, so
  // typing “work” beside an existing “Work” adds no such row, while “wor” still does.
  if (text === '' || findMailbox(mailboxes, text)) return options;
  return [...options, { icon: 'plus', label: `Create “${text}”`, run: () => createMailFolder(account, text, onPick) }];
}

function choose(option: Option): void {
  // Closing comes first, so a folder that takes a while to be made does not keep the picker open.
  closePopover();
  option.run();
}

/** The mailboxes of one account, narrowed by typing, and a new folder by the typed name. The popover is its dialog. */
function MailboxPicker(props: MailboxPickerProps) {
  // Read once on opening, so the rows do not shift under the cursor when the mailboxes change
  // meanwhile.
  const [mailboxes] = useState(() => pickableMailboxes(mailboxesOf(props.account), props.mode));
  const [text, setText] = useState('');
  const [highlighted, setHighlighted] = useState(0);
  const input = useRef<HTMLInputElement>(null);
  const list = useRef<HTMLDivElement>(null);
  // Both the filter and the name of a new folder use the cleaned text: “ /Work/ ” searches for and
  // would create “Work”. The field itself keeps what was typed.
  const options = optionsFor(mailboxes, folderPath(text), props);
  // Keeps the cursor inside the list. Without options it is -1, which finds neither an option nor
  // a row, so the code below has nothing to choose or scroll to.
  const cursor = Math.min(highlighted, options.length - 1);
  const prompt = `${titles[props.mode]}…`;

  useEffect(() => input.current?.focus(), []);
  // The focus stays in the field while the arrow keys move the cursor, so the browser does not
  // scroll the list by itself. With `nearest`, a row already in full view stays where it is.
  useLayoutEffect(() => void list.current?.children[cursor]?.scrollIntoView({ block: 'nearest' }), [cursor]);

  const onKeyDown = (event: KeyboardEvent) => {
    const option = options[cursor];
    const step = arrowSteps[event.key];
    // An Enter that confirms an input method's composition must not choose a row. Keys not handled
    // here keep their usual effect in the field.
    if (!option || isImeKey(event) || (!step && event.key !== 'Enter')) return;
    event.preventDefault();
    // Wraps around at both ends; adding the length keeps the sum from going negative. With 4
    // options, ArrowUp at 0 gives (0 - 1 + 4) % 4 = 3, and ArrowDown at 3 gives 0.
    if (step) setHighlighted((cursor + step + options.length) % options.length);
    else choose(option);
  };

  return (
    <div class="orvu-mail-picker">
      <input
        ref={input}
        type="search"
        class="orvu-input"
        placeholder={prompt}
        aria-label={prompt}
        value={text}
        onInput={(event) => {
          setText(event.currentTarget.value);
          // The old position means nothing in a newly filtered list, so Enter after typing takes
          // the first match.
          setHighlighted(0);
        }}
        onKeyDown={onKeyDown}
      />
      <div ref={list} class="orvu-mail-picker-list" role="listbox" aria-label={titles[props.mode]}>
        {options.map((option, index) => (
          <button
            key={option.label}
            type="button"
            role="option"
            class={classNames('orvu-menu-item', index === cursor && 'is-cursor')}
            aria-selected={index === cursor}
            title={option.label}
            onPointerMove={() => setHighlighted(index)}
            onClick={() => choose(option)}
          >
            <Icon name={option.icon} />
            <span dir="auto">{option.label}</span>
          </button>
        ))}
      </div>
    </div>
  );
}

export function openMailboxPicker(anchor: HTMLElement, props: MailboxPickerProps): void {
  openPopover(anchor, () => <MailboxPicker {...props} />, { id: 'mail-mailbox', label: titles[props.mode] });
}
