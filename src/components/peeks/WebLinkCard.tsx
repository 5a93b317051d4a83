/*
 * Draws a card for a web address from whatever preview the shared state holds, asking for that
 * preview as part of rendering. A missing or empty title falls back to the address itself, so the
 * card is usable before anything is known.
 */
import { TextButton } from '../../shared/controls/TextButton';
import { urlHost } from '../../shared/text/webAddress';
import { linkPreviewGen, linkPreviewOf, requestLinkPreview } from '../../state/linkPreviews';
import { openFile } from '../../state/navigate';
import { openUrl } from '../../state/openUrl';

/** What is known of the page behind an http or https address, and the two ways to open it. */
export function WebLinkCard({ url }: { readonly url: string }) {
  // Read only to subscribe the card to this signal, so that a change of it renders the card again;
  // the value itself is not used.
  linkPreviewGen.value;
  requestLinkPreview(url);
  const preview = linkPreviewOf(url);
  return (
    <div class="orvu-peek-body orvu-peek-card">
      {preview?.cardUrl && <img class="orvu-peek-card-image" src={preview.cardUrl} alt="" />}
      <p class="orvu-peek-card-title" dir="auto">
        {preview?.title || url}
      </p>
      {preview?.description && (
        <p class="orvu-peek-card-body" dir="auto">
          {preview.description}
        </p>
      )}
      <p class="orvu-peek-card-host">{urlHost(url)}</p>
      <div class="orvu-peek-card-actions">
        <TextButton label="Open here" mods="mod-secondary" onClick={() => openFile(url, { kind: 'web' })} />
        <TextButton label="Open in browser" mods="mod-ghost" onClick={() => openUrl(url, true)} />
      </div>
    </div>
  );
}
