/*
 * Shows the body of a message as HTML or plain text, or a button to fetch it when it is missing.
 * Whether remote images are allowed is settled first, from the sender and the preferences, because
 * loading the body depends on it. Where they aren't allowed, a banner offers to fetch them, and
 * the results are passed to the HTML frame as a map from address to local source.
 */
import { useLayoutEffect, useState } from 'preact/hooks';
import type { MailBodyContent, MailMessage } from '../../bridge/records/mail';
import { mailImages } from '../../bridge/services/mail';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import { preferences } from '../../state/settings/preferences';
import { changeMail } from '../changeMail';
import { useMailRead } from '../useMailStore';
import { type LoadedImages, MailHtmlFrame } from './MailHtmlFrame';
import { MailPlainText } from './MailPlainText';
import { useMailBody } from './useMailBody';

interface RemoteImagesBannerProps {
  readonly count: number;
  readonly from: string | undefined;
  readonly onLoad: (always: boolean) => void;
}

/**
 * Without a sender address there is nothing to remember, so only the one-time button is shown.
 */
export function RemoteImagesBanner({ count, from, onLoad }: RemoteImagesBannerProps) {
  return (
    <div class="orvu-mail-remote" role="status">
      <Icon name="image" />
      <span class="orvu-mail-remote-text">{count} remote images hidden to protect your privacy.</span>
      <TextButton label="Load images" onClick={() => onLoad(false)} />
      {from && <TextButton label={`Always load from ${from}`} mods="mod-ghost" onClick={() => onLoad(true)} />}
    </div>
  );
}

/**
 * One shared map, so that emptying a state that is already empty changes nothing and causes no
 * further render.
 */
const noImages: LoadedImages = new Map();

/** The remote pictures that were asked for. Each body starts without any, and takes those that come after it. */
function useRemoteImages(body: MailBodyContent | null) {
  const [loaded, setLoaded] = useState(noImages);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new body is what empties them
  useLayoutEffect(() => setLoaded(noImages), [body]);
  const load = async () => {
    const urls = body?.remote ?? [];
    // A failed request counts as no sources. The map then stays empty and the banner remains, so
    // the user can try again.
    const sources = await mailImages(urls).catch(() => []);
    // Addresses and sources are paired by position, and an address without a source is skipped: of
    // two addresses where only the second has a source, just the second is entered.
    const found = urls.flatMap((url, index) => {
      const source = sources[index];
      return source ? [[url, source] as const] : [];
    });
    // Merges into the state as it is by then, not as it was when the request began, so overlapping
    // loads keep each other's pictures.
    setLoaded((earlier) => new Map([...earlier, ...found]));
  };
  return { loaded, load };
}

interface MissingBodyProps {
  readonly text: string;
  readonly action: 'Retry' | 'Download';
  readonly busy: boolean;
  readonly onPress: () => void;
}

/**
 * While busy, a spinner takes the place of the icon, and the disabled button prevents a second
 * request.
 */
function MissingBody({ text, action, busy, onPress }: MissingBodyProps) {
  return (
    <div class="orvu-mail-body-state">
      <span>{text}</span>
      <button type="button" class="orvu-btn mod-sm" disabled={busy} onClick={onPress}>
        {busy ? <Icon name="refresh-cw" class="orvu-spinner" /> : action === 'Download' && <Icon name="download" />}
        {action}
      </button>
    </div>
  );
}

/** What a message says, or why that isn't there. */
export function MailBody({ message }: { readonly message: MailMessage }) {
  const from = message.from?.addr;
  // A message without a sender address is never trusted, and the store isn't asked about it.
  const isTrusted = useMailRead(false, (store) => !!from && store.isTrusted(from), [from]);
  const allowsImages = isTrusted || preferences.value.mailRemoteImages === 'always';
  const { body, error, busy, download } = useMailBody(message, allowsImages);
  const { loaded, load } = useRemoteImages(body);

  // An error is checked before the body, so it wins over a body that is there as well. Its own
  // text is preferred to the general one.
  if (error !== null || body?.state === 'failed') {
    return (
      <MissingBody text={error ?? "Couldn't download this message."} action="Retry" busy={busy} onPress={download} />
    );
  }
  // Neither a body nor an error means that the answer is still awaited.
  if (!body) return <div class="orvu-mail-body-state" aria-busy="true" />;
  if (body.state === 'none')
    return <MissingBody text="Body not downloaded" action="Download" busy={busy} onPress={download} />;

  // Trusting the sender is an addition: the pictures of this message are loaded either way.
  const onLoad = (always: boolean) => {
    if (always && from) changeMail((store) => store.trustSender(from));
    void load();
  };
  // One loaded picture is enough to remove the banner: if 2 of 5 arrive, `loaded.size` is 2 and it
  // goes.
  const hidesImages = !allowsImages && body.remote.length > 0 && loaded.size === 0;
  return (
    <div class="orvu-mail-body">
      {hidesImages && <RemoteImagesBanner count={body.remote.length} from={from} onLoad={onLoad} />}
      {body.html ? (
        <MailHtmlFrame html={body.html} loaded={loaded} />
      ) : (
        <MailPlainText text={body.text} quoteAt={body.quoteAt} />
      )}
    </div>
  );
}
