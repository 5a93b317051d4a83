import type { EditorState, Text } from '@codemirror/state';
import type { WidgetType } from '@codemirror/view';
import { imagePattern } from '../../bridge/fileKind';
import { tableLengthLimit } from '../../shared/fileLimits';
import { linkOfAddress, linkParts, splitAnchor } from '../../shared/text/linkText';
import { isAbsoluteUrl, linkedAddress } from '../../shared/text/webAddress';
import { preferences } from '../../state/settings/preferences';
import { linkDestination, withoutAngleBrackets } from '../dialect/linkDestination';
import { markdownNodeNames } from '../dialect/nodeNames';
import type { SyntaxNode } from '../dialect/noteParser';
import { embedClass } from '../preview/previewClasses';
import type { TextRange } from '../text/lineRanges';
import { showsSource } from '../text/showsSource';
import { ChartWidget } from './ChartWidget';
import { DiagramWidget } from './DiagramWidget';
import { EmbedNoticeWidget } from './EmbedNoticeWidget';
import { fenceViewWidget } from './EmbedViewWidget';
import { embedWidgetFor } from './embedWidgetFor';
import { HtmlWidget } from './HtmlWidget';
import { ImageWidget } from './ImageWidget';
import type { WidgetOptions } from './livePreviewWidgets';
import { MathWidget } from './MathWidget';
import { previewRevisions } from './previewRevisions';
import type { TextBlock } from './readBlocks';
import { TableWidget } from './TableWidget';
import { TaskCheckboxWidget } from './TaskCheckboxWidget';
import { taskLineWidgets } from './TaskChipWidget';
import { lookupTaskLine } from './taskLines';
import { UrlChipWidget } from './UrlChipWidget';

/** A construct of a note that is drawn in place of its source. */
export interface WidgetSpec {
  /** Counted from the start of its block. */
  readonly from: number;
  readonly to: number;
  /** Whether it has whole lines for itself: its source then is all that they hold. */
  readonly block: boolean;
  /** Whether it is a piece of one line. */
  readonly inline: boolean;
  /** Whether the drawing stays below the source while that is shown. */
  readonly staysDrawn: boolean;
  /** Whoever puts a picture in wants to see it: it is drawn below its source until the caret leaves that. */
  readonly isPicture: boolean;
  /** The kind of node. */
  readonly name: string;
  readonly source: string;
  /** Makes the widget from what is known at that moment. `editable` tells whether the note can be written on. */
  readonly make: (editable: boolean) => WidgetType;
  /** Makes what it adds at the end of its line. */
  readonly makeTail?: (editable: boolean) => WidgetType | null;
}

/** Whether the selection touches a range of a text that somebody writes on: its source is shown then. */
export function selectionTouches(state: EditorState, from: number, to: number): boolean {
  return showsSource(state) && state.selection.ranges.some((range) => range.from <= to && range.to >= from);
}

/** Whether a text reads just so between two positions. */
export function docRangeEquals(doc: Text, from: number, to: number, text: string): boolean {
  return to - from === text.length && doc.sliceString(from, to) === text;
}

/** Makes a widget, for whole lines or for a place in a line. */
type Make = (block: boolean, editable: boolean) => WidgetType;

/** How a kind of node is read. Null where it stays as it is written. */
type Read = (node: SyntaxNode, source: string, options: WidgetOptions, restOfLine: () => string) => Make | null;

interface Construct {
  readonly read: Read;
  /** Whether it takes whole lines where it has them for itself. */
  readonly asksForLines?: () => boolean;
  /** Whether its source is shown as it is written, with nothing drawn in it. */
  readonly isPlainSource?: true;
  readonly tail?: (restOfLine: string, editable: boolean, options: WidgetOptions) => WidgetType | null;
}

const always = () => true;

const constructs: ReadonlyMap<string, Construct> = new Map<string, Construct>([
  ['Image', { read: readImage, asksForLines: always }],
  [markdownNodeNames.embed, { read: readEmbed, asksForLines: always }],
  [markdownNodeNames.inlineMath, { read: (_, source) => makeFormula(source.slice(1, -1), false) }],
  [
    markdownNodeNames.blockMath,
    { read: (node, source) => makeFormula(withoutQuoteMarks(node, source).slice(2, -2), true), asksForLines: always },
  ],
  ['TaskMarker', { read: readTaskMarker, tail: taskLineWidgets }],
  ['Table', { read: readTable, asksForLines: always, isPlainSource: true }],
  ['FencedCode', { read: readFence, asksForLines: always, isPlainSource: true }],
  ['HTMLBlock', { read: readComponent, asksForLines: always }],
  ['Paragraph', { read: readComponent, asksForLines: always }],
  ['Autolink', { read: (node, source) => readAddress(node, source.slice(1, -1)), asksForLines: showsCards }],
  ['URL', { read: readAddress, asksForLines: showsCards }],
]);

function showsCards(): boolean {
  return preferences.peek().urlAppearance === 'card';
}

function readTaskMarker(_: SyntaxNode, source: string, { resolve }: WidgetOptions, restOfLine: () => string): Make {
  return () => new TaskCheckboxWidget(source[1] !== ' ', lookupTaskLine(restOfLine(), resolve));
}

function readImage(node: SyntaxNode, source: string, options: WidgetOptions): Make | null {
  const url = linkDestination(node);
  if (!url) return null;
  const address = withoutAngleBrackets(source.slice(url.from - node.from, url.to - node.from));
  const alt = source.slice(2, source.indexOf(']('));
  if (isAbsoluteUrl(address)) return (block) => new ImageWidget(address, alt, null, null, nameOf(address), block);
  return makeEmbed(linkOfAddress(address), alt, address, options);
}

/** What a picture is called that can't be shown. One that is written out in the note may be a million letters long. */
const nameOf = (address: string) => address.replace(/^(data:[^,;]*).*$/is, '$1');

function readEmbed(_: SyntaxNode, source: string, options: WidgetOptions): Make {
  const { target, label } = linkParts(source.slice(3, -2));
  return makeEmbed(target, label ?? '', target, options);
}

/** `written` is the target as it stands in the note. */
function makeEmbed(link: string, alias: string, written: string, options: WidgetOptions): Make {
  const { target, anchor } = splitAnchor(link);
  return (block, editable) => {
    const path = options.resolve(target);
    if (path === null) return new EmbedNoticeWidget(embedClass.unresolved, 'unresolved embed', written, block);
    return embedWidgetFor({ path, anchor, alias, target: written, block, editable }, options);
  };
}

/** A formula in a quote goes over lines that begin with ">". */
function withoutQuoteMarks(node: SyntaxNode, source: string): string {
  let text = source;
  for (const { from, to } of node.getChildren('QuoteMark').reverse()) {
    text = text.slice(0, from - node.from) + text.slice(to - node.from).replace(/^ /, '');
  }
  return text;
}

function makeFormula(tex: string, display: boolean): Make {
  return (block) => new MathWidget(tex, display, block);
}

function readTable(node: SyntaxNode, source: string, { resolve }: WidgetOptions): Make | null {
  if (source.length > tableLengthLimit) return null;
  if (!node.getChild('TableHeader') && !node.getChild('TableRow')) return null;
  const tree = node.toTree();
  return () => new TableWidget(source, tree, resolve);
}

/** What a fence is said to hold. */
function fenceWord(node: SyntaxNode, source: string): string {
  const info = node.getChild('CodeInfo');
  if (!info) return '';
  const word = source.slice(info.from - node.from, info.to - node.from);
  return word.trim().toLowerCase();
}

function readFence(node: SyntaxNode, source: string, options: WidgetOptions): Make | null {
  const word = fenceWord(node, source);
  const makeFrom = fenceWidgets.get(word) ?? fenceViewWidget(word);
  if (!makeFrom) return null;
  // In a quote, the marks of its lines stand between the pieces.
  const pieces = node.getChildren('CodeText').map(({ from, to }) => source.slice(from - node.from, to - node.from));
  const text = pieces.join('');
  return () => makeFrom(text, options.path);
}

const withoutReturns = (text: string) => text.replace(/\r$/gm, '');

const fenceWidgets = new Map<string, (text: string, notePath: string) => WidgetType>([
  ['chart', (text, notePath) => new ChartWidget(withoutReturns(text), previewRevisions.vault, notePath)],
  ['mermaid', (text) => new DiagramWidget(withoutReturns(text), previewRevisions.diagrams)],
]);

function isPicture({ name }: SyntaxNode, source: string): boolean {
  if (name !== markdownNodeNames.embed) return name === 'Image';
  return imagePattern.test(splitAnchor(linkParts(source.slice(3, -2)).target).target);
}

const component = /^<(orvu-[a-z][a-z\d-]*)[\s/>]/;

function readComponent(_: SyntaxNode, source: string, { path }: WidgetOptions): Make | null {
  const html = source.trim();
  const name = component.exec(html)?.[1];
  if (!name || !(html.endsWith(`</${name}>`) || html.endsWith('/>'))) return null;
  return (block) => new HtmlWidget(html, block, path);
}

/** Where an address belongs to something else, it is no link of its own. */
const ownersOfAddresses = new Set(['Link', 'Image', 'LinkReference']);

function readAddress(node: SyntaxNode, source: string): Make | null {
  const { urlAppearance } = preferences.peek();
  if (urlAppearance === 'plain' || ownersOfAddresses.has(node.parent?.name ?? '')) return null;
  if (!/^(?:https?:\/\/|www\.)/i.test(source)) return null;
  return (block) => new UrlChipWidget(linkedAddress(source), block && showsCards());
}

/** Where a construct stands, counted in the whole text. One with whole lines for itself also has their last blanks. */
function placeOf(doc: Text, { from, to }: TextRange, asksForLines: boolean) {
  const first = doc.lineAt(from);
  const last = to > first.to ? doc.lineAt(to) : first;
  const block = asksForLines && from === first.from && /^[ \t\r]*$/.test(last.text.slice(to - last.from));
  return { from, to: block ? last.to : to, block, inline: !block && first === last };
}

const nothing: readonly WidgetSpec[] = [];

/** What can be drawn in a block of a note. */
export type ReadWidgets = (doc: Text, block: TextBlock) => readonly WidgetSpec[];

/** Reads each block once: Lezer keeps the tree of a block for as long as its text stays the same. */
export function widgetReader(options: WidgetOptions): ReadWidgets {
  const known = new WeakMap<TextBlock['tree'], readonly WidgetSpec[]>();
  return (doc, block) => {
    const specs = known.get(block.tree) ?? scanWidgets(doc, block, options);
    known.set(block.tree, specs);
    return specs;
  };
}

function scanWidgets(doc: Text, block: TextBlock, options: WidgetOptions): readonly WidgetSpec[] {
  const specs: WidgetSpec[] = [];
  let text: string | undefined;
  block.tree.iterate({
    enter(found) {
      const construct = constructs.get(found.name);
      if (!construct) return true;
      const { name, from, to, node } = found;
      text ??= doc.sliceString(block.from, block.to);
      const restOfLine = () => doc.sliceString(block.from + to, doc.lineAt(block.from + to).to);
      const make = construct.read(node, text.slice(from, to), options, restOfLine);
      if (!make) return !construct.isPlainSource;
      const place = placeOf(doc, { from: block.from + from, to: block.from + to }, construct.asksForLines?.() ?? false);
      const { tail } = construct;
      specs.push({
        from: place.from - block.from,
        to: place.to - block.from,
        block: place.block,
        inline: place.inline,
        staysDrawn: name === 'FencedCode' && fenceWidgets.has(fenceWord(node, text.slice(from, to))),
        isPicture: isPicture(node, text.slice(from, to)),
        name,
        source: doc.sliceString(place.from, place.to),
        make: (editable) => make(place.block, editable),
        ...(tail && { makeTail: (editable) => tail(restOfLine(), editable, options) }),
      });
      return false;
    },
  });
  return specs.length > 0 ? specs : nothing;
}
