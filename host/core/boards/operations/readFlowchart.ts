/*
 * Reads Mermaid flowchart text into nodes and links, without placing anything. The heading gives
 * the direction, and each further line goes to a reader of its own, which eats its text from the
 * front, piece by piece. What a reader found is merged only if it understood the whole line;
 * otherwise the line is counted as skipped. Text without a heading or without a single node fails.
 */
import { failure } from '../../failures';
import type { Flow } from './layers';

export interface ChartNode {
  readonly text: string;
  /** As a card's style names it. */
  readonly shape: string | undefined;
}

interface ChartLink {
  readonly from: string;
  readonly to: string;
  readonly label: string;
  /**
   * Set for dotted arrows alone; a thick one such as `==>` reads like a plain one.
   */
  readonly line: string | undefined;
  readonly headAtStart: boolean;
  /**
   * True for the heads `x` and `o` as well as for `>`.
   */
  readonly headAtEnd: boolean;
}

export interface Flowchart {
  readonly flow: Flow;
  readonly nodes: ReadonlyMap<string, ChartNode>;
  readonly links: readonly ChartLink[];
  /** Lines that were not understood. */
  readonly skipped: number;
}

const flows: Readonly<Record<string, Flow>> = { TD: 'TB', TB: 'TB', BT: 'BT', LR: 'LR', RL: 'RL' };

/** Longer openings come first. */
const brackets: readonly (readonly [open: string, close: string, shape?: string])[] = [
  ['(((', ')))', 'circle'],
  ['((', '))', 'circle'],
  ['([', '])', 'pill'],
  ['[[', ']]', 'predefined-process'],
  ['[(', ')]', 'database'],
  ['[/', '/]', 'parallelogram'],
  ['[\\', '\\]', 'parallelogram'],
  ['{{', '}}', 'diamond'],
  ['{', '}', 'diamond'],
  ['[', ']'],
  ['(', ')'],
  ['>', ']'],
];

const heading = /^(?:graph|flowchart)(?:[ \t]+(TB|TD|BT|LR|RL))?[ \t]*(?:;|$)/i;
/**
 * The lookahead spares nodes whose names begin like a keyword: `end1` and `end[Done]` are nodes,
 * `end` alone is a statement.
 */
const otherStatement = /^(?:subgraph|end|direction|style|classDef|class|linkStyle|click|accTitle|accDescr)(?![\w[({-])/;
/**
 * A dot or hyphen counts only between letters or digits, so `a-b` is one name, while `A-->B` stops
 * after `A`.
 */
const nodeName = /^[\p{L}\p{N}_]+(?:[.-][\p{L}\p{N}_]+)*/u;
/**
 * A label may stand inside the arrow, as in `-- yes -->`, or behind it between bars. Without the
 * check for `x` or `o` before a space, `A --x B --> C` would take `x B` for the label of an arrow
 * from A to C.
 */
const arrow =
  /^(<)?(?:(?:--|==|-\.)(?![xo]\s)\s*([^-=.>\s].*?))?(-{2,}|={2,}|-?\.+-)(>|[xo](?=\s))?\s*(?:\|([^|]*)\|)?/;

function labelText(source: string): string {
  return source
    .trim()
    .replace(/^"`?(.*?)`?"$/s, '$1')
    .replace(/<br\s*\/?>/gi, '\n');
}

/** Reads the statements of one line. */
class LineReader {
  readonly nodes: (readonly [name: string, ChartNode | null])[] = [];
  readonly links: ChartLink[] = [];
  #rest: string;

  constructor(line: string) {
    this.#rest = line;
  }

  /** False when any of it is not understood. */
  read(): boolean {
    while (this.#rest !== '') {
      // Keywords are tested first, since `end` alone would otherwise pass as a node.
      if (otherStatement.test(this.#rest) || !this.#chain() || !this.#take(/^(?:;|%%.*|$)/)) return false;
    }
    return true;
  }

  #take(pattern: RegExp): RegExpExecArray | null {
    const match = pattern.exec(this.#rest);
    // The patterns all begin with `^`, so cutting off the length of the match removes just what
    // matched. Trimming lets the next pattern start right at its text.
    if (match) this.#rest = this.#rest.slice(match[0].length).trimStart();
    return match;
  }

  /** "A & B --> C --> D" */
  #chain(): boolean {
    let sources = this.#names();
    // Targets become the sources of the next arrow, so `A --> B --> C` gives two links, and `A & B
    // --> C & D` gives four. Names without a further arrow end the chain well; an arrow without a
    // name behind it makes it fail.
    while (sources) {
      const match = this.#take(arrow);
      if (!match) return true;
      const [, startHead, inlineLabel, line = '', endHead, barLabel] = match;
      const look = {
        label: labelText(barLabel ?? inlineLabel ?? ''),
        line: line.includes('.') ? 'dotted' : undefined,
        headAtStart: startHead !== undefined,
        headAtEnd: endHead !== undefined,
      };
      const targets = this.#names();
      for (const from of sources) for (const to of targets ?? []) this.links.push({ from, to, ...look });
      sources = targets;
    }
    return false;
  }

  #names(): string[] | null {
    const names: string[] = [];
    do {
      const name = this.#take(nodeName)?.[0];
      if (name === undefined) return null;
      this.nodes.push([name, this.#body()]);
      this.#take(/^:::\w+/);
      names.push(name);
    } while (this.#take(/^&/));
    return names;
  }

  /** Null where a node is only named. */
  #body(): ChartNode | null {
    const rest = this.#rest;
    for (const [open, close, shape] of brackets) {
      if (!rest.startsWith(open)) continue;
      // Quoted text may hold the closing bracket: in `A["f[0]"]` the search for `]` begins behind
      // the quotes.
      const quoted = /^\s*"[^"]*"/.exec(rest.slice(open.length))?.[0] ?? '';
      const end = rest.indexOf(close, open.length + quoted.length);
      // A shorter opening may still fit: `[/path]` has no `/]`, so it is read as a plain box with
      // the text `/path`.
      if (end < 0) continue;
      this.#rest = rest.slice(end + close.length).trimStart();
      return { text: labelText(rest.slice(open.length, end)), shape };
    }
    return null;
  }
}

/** The nodes and arrows of a Mermaid flowchart. Fails for any other text. */
export function readFlowchart(source: string): Flowchart {
  const [first = '', ...others] = source
    .replace(/^\s*---\r?\n.*?\n---/s, '')
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '' && !line.startsWith('%%'));
  const head = heading.exec(first);
  if (!head) throw failure('the text is no flowchart');
  const nodes = new Map<string, ChartNode>();
  const links: ChartLink[] = [];
  let skipped = 0;
  // Statements may follow the heading on its own line, as in `graph LR; A --> B`. If nothing
  // follows, the empty line reads as understood.
  for (const line of [first.slice(head[0].length).trim(), ...others]) {
    const reader = new LineReader(line);
    if (!reader.read()) {
      skipped++;
      continue;
    }
    // A bare mention never wipes out a text given before, and a later body replaces an earlier
    // one: after `A --> B`, the line `B[Stop]` changes the text of B from `B` to `Stop`.
    for (const [name, node] of reader.nodes)
      nodes.set(name, node ?? nodes.get(name) ?? { text: name, shape: undefined });
    links.push(...reader.links);
  }
  if (nodes.size === 0) throw failure('the flowchart has no nodes');
  return { flow: flows[head[1]?.toUpperCase() ?? ''] ?? 'TB', nodes, links, skipped };
}
