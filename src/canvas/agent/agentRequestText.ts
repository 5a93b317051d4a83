import type { CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { text } from '../../shared/recordRules';
import { canvasEdgeIndex, canvasNodeIndex, canvasStrokeIndex } from '../document/readCanvas';
import type { BoardItemIds } from '../session';

export interface AgentRequest {
  readonly path: string;
  /** Of the board's file; "" when unknown. */
  readonly hash: string;
  readonly doc: CanvasFile;
  readonly target: BoardItemIds;
  readonly request: string;
}

const describeLimit = 120;

/** On one line, and not too long. */
function collapseText(text: string): string {
  const line = text.replace(/\s+/g, ' ').trim();
  return line.length > describeLimit ? `${line.slice(0, describeLimit)}…` : line;
}

/** As one word of a POSIX shell. */
function shellQuote(text: string): string {
  return /^[\w./@%+,:=-]+$/.test(text) ? text : `'${text.replaceAll("'", "'\\''")}'`;
}

const quoted = (value: unknown) => JSON.stringify(collapseText(text(value, '')));

function describeNode(node: CanvasNodeRecord): string {
  switch (node.type) {
    case 'text':
      return `text ${quoted(node.text)}`;
    case 'file':
      return `file ${text(node.file, '')}${text(node.subpath, '')}`;
    case 'link':
      return `link ${text(node.url, '')}`;
    case 'group':
      return `group ${quoted(node.label)}`;
    default:
      return String(node.type);
  }
}

/** Null for an id that the board lacks. */
function describeItem(doc: CanvasFile, id: string): string | null {
  const node = canvasNodeIndex(doc).get(id);
  if (node) return `[${id}] ${describeNode(node)}`;
  const edge = canvasEdgeIndex(doc).get(id);
  if (edge) return `[${id}] edge ${edge.fromNode} -> ${edge.toNode}${text(edge.label, '') && ` ${quoted(edge.label)}`}`;
  return canvasStrokeIndex(doc).has(id) ? `[${id}] stroke` : null;
}

/** The ids of a target that are still on the board. */
export function describedTargets(doc: CanvasFile, { nodes, edges, strokes }: BoardItemIds): string[] {
  return [...nodes, ...edges, ...strokes].filter((id) => describeItem(doc, id) !== null);
}

/** Tells an agent what is meant, what is wanted, and the commands that read and change the board. */
export function agentRequestText({ path, hash, doc, target, request }: AgentRequest): string {
  const ids = describedTargets(doc, target);
  const selection =
    ids.map((id) => describeItem(doc, id)).join(', ') || 'nothing (the request is about the whole board)';
  // Ids come from the file, which anybody may have written.
  const read = `orvu canvas read ${shellQuote(path)}${ids.length > 0 ? ` --ids ${shellQuote(ids.join(','))}` : ''}`;
  const apply = `orvu canvas apply ${shellQuote(path)} --if-match ${hash || '<hash from read>'}`;
  const placement = target.nodes.some((id) => canvasNodeIndex(doc).has(id))
    ? 'Put your answer as new text nodes connected from the selected node(s)'
    : 'Put your answer as new text nodes on the board';
  return [
    `You are working on the orvu canvas \`${path}\`. Selected: ${selection}.`,
    `Request: ${request.trim()}`,
    `Use \`${read}\` and \`${apply}\` (run \`orvu canvas schema\` first if unsure). ${placement}; never rewrite the file by hand.`,
  ].join('\n');
}
