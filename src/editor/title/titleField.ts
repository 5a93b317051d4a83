import { syntaxTree } from '@codemirror/language';
import { Compartment, EditorState, Facet, StateField, type Transaction } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView } from '@codemirror/view';
import { signal } from '@preact/signals';
import { markdownNodeNames } from '../dialect/nodeNames';
import type { SyntaxNode } from '../dialect/noteParser';
import { moveCarets, sameRange, type TextRange } from '../text/lineRanges';

/** The heading that the page shows as the note's title. */
interface TitleHeading extends TextRange {
  readonly text: string;
  /** Where that text stands. */
  readonly textFrom: number;
  readonly textTo: number;
}

/** What a note hides of its beginning, since the page shows it elsewhere. */
export interface TitleState {
  readonly frontmatter: TextRange | null;
  readonly heading: TitleHeading | null;
  /** The properties are shown as text. */
  readonly revealed: boolean;
  readonly deco: DecorationSet;
}

/** Whether the first heading is shown as the title, and hidden in the text; some pages show it only if it is theirs. */
type ShowsTitle = boolean | ((heading: string) => boolean);

export const titleFacet = Facet.define<ShowsTitle, ShowsTitle>({ combine: ([shown = false]) => shown });

/** Holds `titleFacet`, so that a note open in an editor follows the preference. */
export const titleCompartment = new Compartment();

const hidden = Decoration.replace({ block: true });

function titleState(frontmatter: TextRange | null, heading: TitleHeading | null, revealed: boolean): TitleState {
  const ranges = [revealed ? null : frontmatter, heading].filter((range) => range !== null);
  const deco = ranges.length ? Decoration.set(ranges.map(({ from, to }) => hidden.range(from, to))) : Decoration.none;
  return { frontmatter, heading, revealed, deco };
}

/** The properties at the start of a note. One that holds nothing else, or whose block is still open, has none to hide. */
function leadingFrontmatter(state: EditorState): TextRange | null {
  const first = syntaxTree(state).topNode.firstChild;
  if (first?.name !== markdownNodeNames.frontmatter || first.to >= state.doc.length) return null;
  return { from: first.from, to: first.to };
}

function titleHeading(state: EditorState): TitleHeading | null {
  const shown = state.facet(titleFacet);
  if (!shown) return null;
  let node: SyntaxNode | null = syntaxTree(state).topNode.firstChild;
  if (node?.name === markdownNodeNames.frontmatter) node = node.nextSibling;
  if (node?.name !== 'ATXHeading1' || node.to >= state.doc.length) return null;
  const [opening, closing] = node.getChildren('HeaderMark');
  const from = opening?.to ?? node.from;
  const source = state.sliceDoc(from, closing?.from ?? node.to);
  const text = source.trim();
  if (!text || (shown !== true && !shown(text))) return null;
  const textFrom = from + source.indexOf(text);
  return { text, textFrom, textTo: textFrom + text.length, from: state.doc.lineAt(node.from).from, to: node.to };
}

const isIn = (range: TextRange | null, position: number) =>
  range !== null && position >= range.from && position <= range.to;

/** Where a caret goes that would come to stand at the hidden beginning: behind it. */
function caretInBody({ frontmatter, heading }: TitleState, caret: number, end: number): number {
  const isOnEdge = caret === frontmatter?.from || caret === frontmatter?.to;
  if (!isOnEdge && !isIn(heading, caret)) return caret;
  let place = caret;
  for (const hiddenPart of [frontmatter, heading]) {
    if (hiddenPart && isIn(hiddenPart, place)) place = hiddenPart.to + 1;
  }
  return Math.min(place, end);
}

const keepCaretInBody = EditorState.transactionFilter.of((tr) => {
  const title = tr.startState.field(titleField, false);
  if (!tr.selection || tr.docChanged || !title || title.revealed) return tr;
  const selection = moveCarets(tr.selection, (caret) => caretInBody(title, caret, tr.newDoc.length));
  return selection ? [tr, { selection }] : tr;
});

/** Properties that someone writes stay in sight; from elsewhere the caret has to be put right into them. */
function isRevealed(tr: Transaction, frontmatter: TextRange | null, wasRevealed: boolean): boolean {
  if (!frontmatter) return false;
  const edge = wasRevealed || tr.isUserEvent('input') ? 0 : 1;
  const { from, to } = frontmatter;
  return tr.newSelection.ranges.some(({ empty, head }) => empty && head >= from + edge && head <= to - edge);
}

/** Hides the properties of a note, and the heading that is shown as its title. */
export const titleField: StateField<TitleState> = StateField.define<TitleState>({
  create: (state) => titleState(leadingFrontmatter(state), titleHeading(state), false),
  update(value, tr) {
    const frontmatter = leadingFrontmatter(tr.state);
    const heading = titleHeading(tr.state);
    const revealed = isRevealed(tr, frontmatter, value.revealed);
    const stays =
      revealed === value.revealed &&
      sameRange(frontmatter, value.frontmatter) &&
      sameRange(heading, value.heading) &&
      heading?.text === value.heading?.text;
    return stays ? value : titleState(frontmatter, heading, revealed);
  },
  provide: (field) => [
    EditorView.decorations.from(field, ({ deco }) => deco),
    EditorView.atomicRanges.of((view) => view.state.field(field).deco),
    keepCaretInBody,
  ],
});

/** Where the text of a note begins, behind what is hidden. */
export function bodyStart(state: EditorState): number {
  const title = state.field(titleField, false);
  if (!title || title.deco === Decoration.none) return 0;
  const end = Math.max(title.revealed ? 0 : (title.frontmatter?.to ?? 0), title.heading?.to ?? 0);
  return Math.min(end + 1, state.doc.length);
}

/** Grows whenever an editor hides another part of its note's beginning. */
export const titleRevision = signal(0);

export const titleRevisionListener = EditorView.updateListener.of(({ startState, state }) => {
  if (startState.field(titleField, false) !== state.field(titleField, false)) titleRevision.value += 1;
});
