import type { SyntaxNode } from '../../../src/editor/dialect/noteParser';

/** What a code block holds, without its marks and all that its lines are indented by. */
export function codeSource(block: SyntaxNode, text: string): string {
  const parts = block.getChildren('CodeText');
  const source = parts.map(({ from, to }) => text.slice(from, to)).join('');
  const firstLine = parts.find(({ from, to }) => /[^\n]/.test(text.slice(from, to)));
  if (block.name !== 'FencedCode' || !firstLine) return source;
  const start = firstLine.from + text.slice(firstLine.from, firstLine.to).search(/[^\n]/);
  // Lines may be indented as far as the fence is, which may be more than the list or quote around it.
  const indent = columnOf(block.from, text) - columnOf(start, text);
  return indent > 0 ? source.replace(new RegExp(`^ {1,${indent}}`, 'gm'), '') : source;
}

function columnOf(position: number, text: string): number {
  return position - (text.lastIndexOf('\n', position - 1) + 1);
}
