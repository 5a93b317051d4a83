/*
 * Draws a group of a board: a box with an optional background picture and a label row that holds
 * the collapse button, the name and, while collapsed, the number of hidden items. The collapsed
 * flag is read from the node itself, and the button changes it through toggleGroupCollapsed, so
 * nothing is kept in the component. The parent counts the hidden items and says whether the board
 * may be changed.
 */
import { fileUrl } from '../../bridge/fileUrl';
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { Icon } from '../../shared/icons/Icon';
import { text } from '../../shared/recordRules';
import { boxStyle, presentIf } from '../board/boxStyle';
import { colorAttrs } from '../boardColours';
import { toggleGroupCollapsed } from '../commands/layers';
import { canvasFlag } from '../document/readCanvas';
import { displayRect } from '../scene/boardScene';
import type { BoardSession } from '../session';

interface CardGroupProps {
  readonly session: BoardSession;
  readonly node: CanvasNodeRecord;
  readonly selected: boolean;
  readonly review: boolean;
  /** How many items it hides while it is collapsed. */
  readonly hidden: number;
  /**
   * Takes away the collapse button, and with it the whole label row of an open group that has no
   * name.
   */
  readonly readOnly: boolean;
}

function GroupBackground({ node: { background, backgroundStyle } }: Pick<CardGroupProps, 'node'>) {
  const path = text(background, '');
  // Without a path there is no element at all, rather than one with an empty picture address.
  if (path === '') return null;
  // A missing or unknown style counts as 'cover', so `data-fit` has one of three values.
  const fit = backgroundStyle === 'ratio' || backgroundStyle === 'repeat' ? backgroundStyle : 'cover';
  return <div class="orvu-canvas-group-bg" data-fit={fit} style={{ backgroundImage: `url("${fileUrl(path)}")` }} />;
}

/** A group: a ground behind its cards with a label above, or only the label while it is collapsed. */
export function CardGroup({ session, node, selected, review, hidden, readOnly }: CardGroupProps) {
  const isCollapsed = canvasFlag(node, 'collapsed');
  const label = text(node.label, '');
  const toggleLabel = isCollapsed ? 'Expand group' : 'Collapse group';
  const { style, ...colour } = colorAttrs(node.color);
  // The size comes from displayRect and not straight from the node, since a collapsed group takes
  // up another box than its record says. The label row is left out only if the group is open,
  // unnamed and read-only; a collapsed one keeps it, as nothing else of it would show.
  return (
    <div
      class="orvu-canvas-group"
      data-canvas-group={node.id}
      data-selected={presentIf(selected)}
      data-review={presentIf(review)}
      data-collapsed={presentIf(isCollapsed)}
      {...colour}
      style={{ ...style, ...boxStyle(displayRect(node)) }}
    >
      {!isCollapsed && <GroupBackground node={node} />}
      {(label !== '' || isCollapsed || !readOnly) && (
        <div class="orvu-canvas-group-label" data-empty={presentIf(label === '')}>
          {!readOnly && (
            <button
              type="button"
              class="orvu-canvas-group-toggle"
              data-canvas-chrome=""
              aria-expanded={!isCollapsed}
              aria-label={toggleLabel}
              title={toggleLabel}
              onClick={() => toggleGroupCollapsed(session, node.id)}
            >
              <Icon name={isCollapsed ? 'chevron-right' : 'chevron-down'} size={14} />
            </button>
          )}
          <span class="orvu-canvas-group-name">{label}</span>
          {isCollapsed && <span class="orvu-canvas-group-count">{hidden === 1 ? '1 item' : `${hidden} items`}</span>}
        </div>
      )}
    </div>
  );
}
