import { parseSync, Visitor } from 'vite';

/** Every module that a script names, as `{ specifier, line }`: types, re-exports, `import()` and Vite's globs too. */
export function importsOf(file, source) {
  const parsed = parseSync(file, source);
  const { staticImports, staticExports } = parsed.module;
  const declared = [...staticImports, ...staticExports.flatMap(({ entries }) => entries)];
  const names = declared.flatMap(({ moduleRequest }) => moduleRequest ?? []);
  // Only the syntax tree has the others, and fetching it takes far longer than parsing.
  if (/\bimport\s*[(.]/.test(source)) names.push(...namesInExpressions(parsed.program));
  const starts = new Map(names.map(({ value, start }) => [start, value]));
  return Array.from(starts, ([start, specifier]) => ({ specifier, line: source.slice(0, start).split('\n').length }));
}

function namesInExpressions(program) {
  const nodes = [];
  new Visitor({
    ImportExpression: ({ source }) => nodes.push(source),
    TSImportType: ({ source }) => nodes.push(source),
    CallExpression({ callee, arguments: [patterns] }) {
      if (callee.object?.type === 'MetaProperty' && patterns) nodes.push(...(patterns.elements ?? [patterns]));
    },
  }).visit(program);
  // Of a template, the fixed beginning tells the folder.
  return nodes
    .map(({ value, quasis, start }) => ({ value: value ?? quasis?.[0].value.cooked, start }))
    .filter(({ value }) => typeof value === 'string');
}
