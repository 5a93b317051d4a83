const compiledGlobs = new Map<string, RegExp>();

/** Whether any pattern covers the whole path. `**` crosses folders, `*` and `?` stay within one. */
export function matchesAnyGlob(patterns: readonly string[], path: string): boolean {
  return patterns.some((pattern) => globExpression(pattern).test(path));
}

function globExpression(pattern: string): RegExp {
  let expression = compiledGlobs.get(pattern);
  if (!expression) {
    expression = new RegExp(`^${pattern.replace(globToken, (token) => meanings[token] ?? `\\${token}`)}$`, 'su');
    compiledGlobs.set(pattern, expression);
  }
  return expression;
}

/** What stands for something else in a glob, and what would in a regular expression. */
const globToken = /\*\*\/|\*\*|[*?.+^${}()|[\]\\]/g;

const meanings: Readonly<Record<string, string>> = {
  '**/': '(?:.*/)?',
  '**': '.*',
  '*': '[^/]*',
  '?': '[^/]',
};
