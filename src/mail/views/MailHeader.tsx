import { useLayoutEffect, useMemo, useState } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { Icon } from '../../shared/icons/Icon';
import { isImeKey } from '../../shared/keyboard';
import { setLeafTarget } from '../../state/leaves';
import { createMailDraft } from '../drafts/createMailDraft';
import { mailBulkSelection } from '../list/mailSelection';
import { mailAccountStatus, mailRevision } from '../mailState';
import { sendMailControl } from '../sendMailControl';
import { chipViewKey, mailChips, mailViewTitle, parseChipView, searchQueryOf, searchViewKey } from '../viewKeys';
import { MailAccountChip } from './MailAccountChip';
import { MailBulkBar } from './MailBulkBar';

export interface MailViewProps {
  readonly leafId: string;
  /** Without its account. */
  readonly view: string;
  /** Null: all accounts. */
  readonly account: string | null;
}

export interface MailHeaderProps extends MailViewProps {
  /** Whether the view can be filtered. */
  readonly chips: boolean;
  /** Returns to the view in which somebody began to search. */
  readonly onLeaveSearch?: (() => void) | undefined;
}

/** The view under the chip, its title and the chip. Mailboxes are looked up once for each revision. */
export function useChipView(view: string, account: string | null) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: mailboxes are renamed and removed
  return useMemo(() => {
    const { base, chip } = parseChipView(view, account);
    return { base, chip, title: mailViewTitle(base) };
  }, [view, account, mailRevision.value]);
}

function SearchField({ query, onSearch }: { readonly query: string; readonly onSearch: (query: string) => void }) {
  const [text, setText] = useState(query);
  useLayoutEffect(() => setText(query), [query]);
  const onKeyDown = (event: KeyboardEvent) => {
    if (isImeKey(event)) return;
    if (event.key === 'Enter') onSearch(text.trim());
    if (event.key !== 'Escape') return;
    event.stopPropagation();
    setText('');
  };
  return (
    <label class="orvu-field orvu-mail-search-field">
      <Icon name="search" />
      <input
        type="search"
        class="orvu-input mod-sm orvu-mail-search"
        placeholder="Search email"
        aria-label="Search email"
        enterKeyHint="search"
        value={text}
        onInput={(event) => setText(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
    </label>
  );
}

/** Spins while the account syncs; without one, while any does. */
function MailSyncButton({ account }: { readonly account: string | null }) {
  const label = 'Check for new email';
  const isSyncing = [...mailAccountStatus.value.values()].some(
    ({ id, state }) => state === 'syncing' && (account === null || id === account),
  );
  return (
    <button
      type="button"
      class="orvu-btn mod-icon mod-ghost mod-sm"
      title={label}
      aria-label={label}
      onClick={() => void sendMailControl({ t: 'sync-now', account })}
    >
      <Icon name="refresh-cw" class={isSyncing ? 'orvu-spinner' : ''} />
    </button>
  );
}

/** Title, search, "New", sync and the filter chips. Searching and filtering stay within the view's account. */
export function MailHeader({ leafId, view, account, chips, onLeaveSearch }: MailHeaderProps) {
  const { base, chip: current, title } = useChipView(view, account);
  const query = current === 'all' ? searchQueryOf(view) : null;
  const show = (key: string) => setLeafTarget(leafId, account === null ? key : `${key}@${account}`);
  return (
    <div class="orvu-mail-head">
      <div class="orvu-mail-head-row">
        <h2 class={classNames('orvu-page-title orvu-mail-title', query !== null && 'mod-search')}>{title}</h2>
        {account !== null && <MailAccountChip account={account} />}
        <span class="orvu-spacer" />
        <SearchField
          query={query ?? ''}
          onSearch={(text) => (text === '' ? onLeaveSearch?.() : show(searchViewKey(text)))}
        />
        <button
          type="button"
          class="orvu-btn mod-primary mod-sm"
          title="New email (c)"
          onClick={() => createMailDraft({ mode: 'new', account })}
        >
          <Icon name="square-pen" />
          <span>New</span>
        </button>
        <MailSyncButton account={account} />
      </div>
      {chips && query === null && (
        <div class="orvu-tools" role="radiogroup" aria-label="Filter">
          {mailChips.map(({ chip, label }) => (
            // biome-ignore lint/a11y/useSemanticElements: a chip, which an input can't be drawn as
            <button
              key={chip}
              type="button"
              role="radio"
              class={classNames('orvu-chip', chip === current && 'is-selected')}
              aria-checked={chip === current}
              onClick={() => show(chipViewKey(base, chip))}
            >
              {label}
            </button>
          ))}
        </div>
      )}
    </div>
  );
}

/** The header, or the bulk bar over it: the hidden header keeps the box as high as it was, so the list stays put. */
export function MailListHeader(props: MailHeaderProps) {
  const isBulk = mailBulkSelection(props.leafId).size > 0;
  return (
    <div class={classNames('orvu-mail-head-box', isBulk && 'is-bulk')}>
      <MailHeader {...props} />
      {isBulk && <MailBulkBar leafId={props.leafId} />}
    </div>
  );
}
