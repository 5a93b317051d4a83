/*
 * Shows a link card from the preview known so far and asks for one when the address changes. Until
 * a title or description is there, the host and the full address take their places.
 */
import { useEffect } from 'preact/hooks';
import { urlHost } from '../../shared/text/webAddress';
import { linkPreviewGen, linkPreviewOf, requestLinkPreview } from '../../state/linkPreviews';

/** A web page, by as much as is known of it. */
export function LinkCardBody({ url }: { readonly url: string }) {
  useEffect(() => requestLinkPreview(url), [url]);
  // Read only to subscribe: when it changes, the card renders again and looks its preview up anew.
  linkPreviewGen.value;
  const preview = linkPreviewOf(url);
  const host = urlHost(url);
  return (
    <div class="orvu-canvas-card-body orvu-url-card orvu-canvas-card-link" title={url}>
      {preview?.iconUrl ? (
        <img class="orvu-url-icon" src={preview.iconUrl} alt="" draggable={false} />
      ) : (
        <span class="orvu-url-icon is-glyph" />
      )}
      <span class="orvu-url-label">{preview?.title || host}</span>
      {preview?.title && <span class="orvu-url-host">{host}</span>}
      <span class="orvu-url-body">{preview?.description || url}</span>
      {preview?.cardUrl && <img class="orvu-url-image" src={preview.cardUrl} alt="" draggable={false} />}
    </div>
  );
}
