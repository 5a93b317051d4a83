/** The note that a link property names: "[[Plan#Goals|the plan]]" and "Plan | the plan" both give "Plan". */
export function linkTarget(text: string): string {
  const trimmed = text.trim();
  const inner = /^\[\[([^\]]*)\]\]$/.exec(trimmed)?.[1] ?? trimmed;
  const [target = ''] = inner.split(/[|#]/, 1);
  return target.trim();
}
