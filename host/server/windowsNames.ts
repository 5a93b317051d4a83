/** Windows takes these for something else: "a.md:x" is a hidden part of a.md, "con.md" the console, and "a." the same as "a". */
const refused = /[<>:"|?*\p{Cc}]|[. ]$|^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/iu;

/** Whether files can have the names of a path. Only Windows has anything against them. */
export function isAllowedPath(path: string, platform: NodeJS.Platform = process.platform): boolean {
  return platform !== 'win32' || !path.split('/').some((name) => refused.test(name));
}
