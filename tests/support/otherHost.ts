/**
 * Other hosts than ours. Each way is one in which a real one may differ within the contract; `letHost` switches it on until
 * `host.reset()`:
 *
 *     test('nothing is moved over another file', () => {
 *       letHost('moveOverwrites');
 */
import { type HostAnswer, host } from './pageHost';
import type { Json } from '../../host/core/host';
import { sheetPattern } from '../../src/bridge/fileKind';
import { baseName, dirName, joinPath } from '../../src/shared/pathParts';
import { askMailStore } from './testMailbox';

/** The revisions that the page is told go up by seven, where ours go up by one. */
const farRevision = (revision: number) => revision * 7;

function filesIn(folder: string): readonly string[] {
  return host.files.list(folder).flatMap((name) => {
    const path = joinPath(folder, name);
    return host.files.isFile(path) ? [path] : filesIn(path);
  });
}

const ways = {
  /** Of several notes that a link may mean, it leads to the one with the longest path. */
  linksLeadFar() {
    host.alter('resolveTarget', (resolve, link: string) => {
      const notes = filesIn('').filter((path) => path.endsWith(`/${link}.md`));
      return notes.sort((a, b) => b.length - a.length)[0] ?? resolve(link);
    });
  },

  /** `exists` is true for a file, and says nothing of folders. */
  existsKnowsOnlyFiles() {
    host.alter('exists', (exists, path: string) => host.files.isFile(path) && exists(path));
  },

  /** `movePath` puts what it moves over the file that stands there. */
  moveOverwrites() {
    host.alter('movePath', (move, from: string, to: string) => {
      if (host.files.isFile(to)) host.files.remove(to);
      return move(from, to);
    });
  },

  /** The disk takes "tulips.md" and "Tulips.md" for one file. */
  caseDoesNotCount() {
    const spelled = (path: string) => {
      const folder = dirName(path);
      const name = host.files.list(folder).find((other) => other.toLowerCase() === baseName(path).toLowerCase());
      return name ? joinPath(folder, name) : path;
    };
    for (const method of ['exists', 'readText', 'read', 'write', 'trash'])
      host.alter(method, (answer, path: string, ...rest) => answer(spelled(path), ...rest));
    host.alter('movePath', (move, from: string, to: string) => move(spelled(from), to));
  },

  /** `meta` has no hash for sheets and boards, and `write` compares none where it has none. */
  noHashOfSheetsAndBoards() {
    const isWithout = (path: string) => sheetPattern.test(path) || path.endsWith('.canvas');
    host.alter('meta', (meta, path: string) => {
      const known = meta(path) as object | null;
      return known && isWithout(path) ? { ...known, hash: null } : known;
    });
    host.alter('write', (write, path: string, text, hash) => write(path, text, isWithout(path) ? null : hash));
  },

  /** `reconcile` fails for a file that isn't there. */
  reconcilesOnlyFiles() {
    host.alter('reconcile', (reconcile, path: string, ...rest) => {
      if (!host.files.isFile(path)) throw new Error(`ORVU_ERROR: there is no ${path}`);
      return reconcile(path, ...rest);
    });
  },

  /** A draft's revision rises with every change, but not by one. */
  revisionsJump() {
    alterMail('updateDraft', (update, ...args) => farRevision(Number(update(...args))));
    alterMail('draft', (draft, ...args) => {
      const known = draft(...args) as { revision: number } | null;
      return known && { ...known, revision: farRevision(known.revision) };
    });
  },

  /** Asking for a send is a change of the draft, too. */
  requestSendRaisesRevision() {
    alterMail('requestSend', (request, key) => {
      askMailStore('updateDraft', String(key), {});
      return request(key);
    });
  },
};

/** Lets the host do as some other hosts do. */
export function letHost(...names: readonly (keyof typeof ways)[]): void {
  for (const name of names) ways[name]();
}

/** As Android's web view does unless the app asks for storage. Call it before the page starts; it holds for the test file. */
export function withoutLocalStorage(): void {
  Object.defineProperty(window, 'localStorage', { value: null });
}

function alterMail(changed: string, answer: (answerSoFar: HostAnswer, ...args: Json[]) => unknown): void {
  host.alter('host.mail', (mail, method: string, args: Json[]) =>
    method === changed ? answer((...given) => mail(method, given), ...args) : mail(method, args),
  );
}
