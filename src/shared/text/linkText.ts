/** The note that a link property names: "[[Plan#Goals|the plan]]" and "Plan | the plan" both give "Plan". */
export function linkTarget(text: string): string {
  const trimmed = text.trim();
  const inner = /^\[\[([^\]]*)\]\]$/.exec(trimmed)?.[1] ?? trimmed;
  const [target = ''] = inner.split(/[|#]/, 1);
  return target.trim();
}

/**
 * What a link of a note is looked up by. Unlike `linkTarget`, which reads values of properties, it takes the brackets
 * off one end too: what stands in a note is a link, finished or not.
 */
export function linkKey(text: string): string {
  const [target = ''] = text.trim().replace(/^\[\[/, '').replace(/\]\]$/, '').split(/[|#]/, 1);
  return target.trim();
}

/** The file that a link to a missing note stands for: "[[Projects/Plan#Goals]]" gives "Projects/Plan.md". */
export function linkTargetPath(text: string): string {
  const key = linkKey(text);
  return /\.(?:md|html|table)$/.test(key) ? key : `${key}.md`;
}
