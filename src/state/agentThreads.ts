import { isText } from '../shared/recordRules';

/** One piece of a prompt. Pictures and other kinds carry fields of their own. */
export interface PromptBlock {
  readonly type: string;
  readonly [field: string]: unknown;
}

interface ThreadItem {
  readonly id: string;
  /** Its place in the thread. */
  readonly seq: number;
  /** "user", "assistant", "thought" and others. */
  readonly kind: string;
  readonly blocks?: readonly PromptBlock[];
  readonly text?: string;
}

interface ThreadMeta {
  readonly plan: unknown;
  readonly commands: unknown;
  readonly config: unknown;
  readonly usage: unknown;
  readonly title: string | null;
}

/** What has been said in an agent's session. */
export interface AgentThread extends ThreadMeta {
  readonly items: readonly ThreadItem[];
  readonly nextSeq: number;
}

interface ThreadUpdate {
  readonly items: readonly ThreadItem[];
  /** Text that goes on from `at` in an answer or a thought. */
  readonly appends: readonly { readonly id: string; readonly at: number; readonly text: string }[];
  readonly meta: ThreadMeta;
}

const maxTitleLength = 80;

/** A thread's own title, or else the first line that the user wrote. */
export function threadTitle({ title, items }: AgentThread): string | null {
  if (title !== null) return title;
  const blocks = items.flatMap((item) => (item.kind === 'user' ? (item.blocks ?? []) : []));
  const text = blocks.find(({ type }) => type === 'text')?.text;
  const line = isText(text) ? text.split('\n')[0]?.trim() : '';
  if (!line) return null;
  return line.length > maxTitleLength ? `${line.slice(0, maxTitleLength - 1)}…` : line;
}

/** The thread after what the desktop has sent of it. */
export function applyThreadUpdate(thread: AgentThread, { items, appends, meta }: ThreadUpdate): AgentThread {
  const merged = mergeThreadItems(thread.items, items).map((item) => {
    if (item.kind !== 'assistant' && item.kind !== 'thought') return item;
    const own = appends.filter(({ id }) => id === item.id);
    if (own.length === 0) return item;
    return { ...item, text: own.reduce((grown, { at, text }) => grown.slice(0, at) + text, item.text ?? '') };
  });
  return { ...thread, ...meta, items: merged };
}

/** Known items are replaced where they stand; new ones put the list in order. */
function mergeThreadItems(known: readonly ThreadItem[], changed: readonly ThreadItem[]): ThreadItem[] {
  const items = [...new Map([...known, ...changed].map((item) => [item.id, item])).values()];
  return items.length > known.length ? items.sort((a, b) => a.seq - b.seq) : items;
}
