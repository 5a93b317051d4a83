import { HighlightStyle } from '@codemirror/language';
import { type Tag, tags } from '@lezer/highlight';
import { highlightTag } from '../dialect/nodeNames';

const classes: readonly (readonly [name: string, ...tags: Tag[]])[] = [
  ['heading', tags.heading],
  ['strong', tags.strong],
  ['em', tags.emphasis],
  ['highlight', highlightTag],
  ['strike', tags.strikethrough],
  ['link', tags.link],
  ['url', tags.url],
  ['code', tags.monospace],
  ['tag', tags.tagName],
  ['quote', tags.quote],
  ['atom', tags.atom],
  ['meta', tags.meta],
  ['mark', tags.processingInstruction],
  ['math', tags.special(tags.content)],
  ['invalid', tags.invalid],
  ['keyword', tags.keyword, tags.self],
  ['literal', tags.bool, tags.null],
  ['number', tags.number, tags.unit],
  ['string', tags.string, tags.attributeValue],
  ['escape', tags.escape],
  ['regexp', tags.regexp],
  ['comment', tags.comment],
  ['var', tags.variableName],
  ['def', tags.definition(tags.variableName), tags.labelName],
  ['fn', tags.function(tags.variableName)],
  ['type', tags.typeName, tags.className],
  ['prop', tags.propertyName, tags.attributeName],
  ['operator', tags.operator],
  ['punct', tags.punctuation],
  ['bracket', tags.bracket],
];

/** Gives every piece of syntax its class `orvu-t-*`; how these look stands in the style sheet. */
export const editorHighlightStyle = HighlightStyle.define(
  classes.map(([name, ...tag]) => ({ tag, class: `orvu-t-${name}` })),
);
