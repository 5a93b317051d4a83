/*
 * Draws a portal card: the name of another board and, behind it, a picture of that board once its
 * document has loaded. The picture is left out for the board that the card lies on, which would
 * otherwise contain itself. Clicks on links in the picture are followed like those in a card's
 * text.
 */
import { useMemo } from 'preact/hooks';
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { HtmlContent } from '../../shared/html/HtmlContent';
import { Icon } from '../../shared/icons/Icon';
import { fileStem } from '../../shared/pathParts';
import { withFallback } from '../../shared/withFallback';
import { boxStyle } from '../board/boxStyle';
import { onCardLinkClick } from '../cardLinks';
import { portalOffset, portalPreview, usePortalDocument } from '../scene/portals';

interface PortalProps {
  readonly node: CanvasNodeRecord;
  /** Of the board inside. */
  readonly path: string;
}

function PortalPicture({ node, path }: PortalProps) {
  const doc = usePortalDocument(path);
  // Null while there is no document, and also if the preview can't be made; the card then shows
  // just its name.
  const preview = useMemo(() => doc && withFallback(() => portalPreview(doc, path), null), [doc, path]);
  if (!doc || !preview) return null;
  const [x, y, width, height] = preview.vb;
  const { dx, dy } = portalOffset(node, doc);
  // The offset moves the inner board into the outer board's coordinates, and taking off the node's
  // corner makes them relative to the card. With x 40, dx 300 and node.x 310 the picture starts at
  // 30.
  const style = boxStyle({ x: x + dx - node.x, y: y + dy - node.y, width, height });
  return <HtmlContent class="orvu-canvas-portal-board" style={style} html={preview.html} onClick={onCardLinkClick} />;
}

/** A picture of another board. A portal to the board that it lies on shows only its name. */
export function PortalCardBody({ node, path, boardPath }: PortalProps & { readonly boardPath: string }) {
  return (
    <div class="orvu-canvas-card-body orvu-canvas-portal" data-portal="">
      {path !== boardPath && <PortalPicture node={node} path={path} />}
      <div class="orvu-canvas-portal-name">
        <Icon name="workflow" size={14} />
        <span>{fileStem(path)}</span>
      </div>
    </div>
  );
}
