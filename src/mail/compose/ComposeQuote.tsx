import { useState } from 'preact/hooks';
import { keepWriting } from '../../shared/focus';
import { useMailRequest } from '../useMailStore';

interface ComposeQuoteProps {
  readonly message: string;
  readonly include: boolean;
  readonly onInclude: (include: boolean) => void;
}

function QuotedText({ message }: { readonly message: string }) {
  const { answer, error } = useMailRequest(
    (store) => store.body(message, false, `app://mail/${store.storeId()}/cid/${message}`),
    [message],
  );
  const text = error ?? answer?.text;
  return text === undefined ? null : <pre class="orvu-mail-compose-quote-text">{text}</pre>;
}

/** The message that a reply or forward quotes, and whether it goes along. */
export function ComposeQuote({ message, include, onInclude }: ComposeQuoteProps) {
  const [isShown, setShown] = useState(false);
  return (
    <div class="orvu-mail-compose-quote">
      <button
        type="button"
        class="orvu-btn mod-sm mod-ghost"
        aria-expanded={isShown}
        onMouseDown={keepWriting}
        onClick={() => setShown(!isShown)}
      >
        ··· Show quoted text
      </button>
      <label class="orvu-check-label" onMouseDown={keepWriting}>
        <input
          type="checkbox"
          class="orvu-checkbox"
          checked={include}
          onChange={(event) => onInclude(event.currentTarget.checked)}
        />
        Include quoted text
      </label>
      {isShown && <QuotedText message={message} />}
    </div>
  );
}
