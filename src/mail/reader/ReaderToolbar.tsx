/*
 * Draws the row of buttons above a conversation. `readerActions` supplies the first ones in their
 * order; its entries without a `button` are skipped, as they answer to keys only. The agent
 * button, left out on phones, and the menu are added here after the spacer.
 */
import { Icon } from '../../shared/icons/Icon';
import { isPhone } from '../../shared/isPhone';
import { openMenu } from '../../shared/menu/menuState';
import { askAgentAboutThreads } from '../operations/askAgent';
import { readerActions, type ShownReader, threadMenu } from './readerActions';

interface ToolProps {
  /**
   * Written to `data-act`, where `runReaderKey` looks up the button to open a picker at; without a
   * match it uses the reader element.
   */
  readonly act: string;
  readonly label: string;
  readonly icon: string;
  /**
   * Left undefined, no `aria-pressed` is written; false is written, so an unstarred "Star" still
   * counts as a toggle.
   */
  readonly pressed?: boolean;
  readonly run: (button: HTMLElement) => void;
}

function Tool({ act, label, icon, pressed, run }: ToolProps) {
  return (
    <button
      type="button"
      class="orvu-btn mod-icon mod-ghost"
      data-act={act}
      title={label}
      aria-label={label}
      aria-pressed={pressed}
      onClick={(event) => run(event.currentTarget)}
    >
      <Icon name={icon} />
    </button>
  );
}

/** Stays at the top of a reader. */
export function ReaderToolbar({ reader }: { readonly reader: ShownReader }) {
  const { thread } = reader;
  return (
    <div class="orvu-bar orvu-mail-toolbar" role="toolbar" aria-label="Conversation">
      {readerActions(reader).map(
        ({ act, button, run }) => button && <Tool key={act} act={act} {...button} run={run} />,
      )}
      <span class="orvu-spacer" />
      {!isPhone() && <Tool act="agent" label="Ask agent" icon="sparkles" run={() => askAgentAboutThreads([thread])} />}
      <Tool
        act="more"
        label="More"
        icon="ellipsis"
        run={(button) => openMenu(button, threadMenu(thread), { align: 'end' })}
      />
    </div>
  );
}
