import { host } from './pageHost';
import { splitExtension } from '../../src/shared/pathParts';
import type { SeededRandom } from './seededRandom';

type Side = 'here' | 'there';

/** A version of a file on its way. Null: it was deleted. */
interface Parcel {
  readonly path: string;
  readonly from: Side;
  readonly text: string | null;
}

const other = { here: 'there', there: 'here' } as const;

/**
 * Keeps the vault of the page and the folder of another device in step, as programs do that know nothing of notes: whole
 * files, any of them first, minutes late, an older version before the newest. Where both changed, one version goes into a
 * copy of its own; where one deleted and the other changed, the change stays.
 */
export class FolderSync {
  /** What both had last. */
  readonly #common = new Map<string, string>();
  #parcels: Parcel[] = [];

  constructor(
    readonly paths: () => readonly string[],
    readonly there: Map<string, string>,
    readonly random: SeededRandom,
  ) {}

  read(side: Side, path: string): string | null {
    if (side === 'there') return this.there.get(path) ?? null;
    return host.files.exists(path) ? host.files.read(path) : null;
  }

  write(side: Side, path: string, text: string | null): void {
    if (side === 'here' && text === null) host.files.remove(path);
    else if (side === 'here') host.files.write(path, text ?? '');
    else if (text === null) this.there.delete(path);
    else this.there.set(path, text);
  }

  /** Looks for changes. They are delivered later, as they are now. */
  look(part = 1): void {
    const paths = new Set([...this.paths(), ...this.there.keys(), ...this.#common.keys()]);
    for (const path of paths) {
      if (part < 1 && this.random.below(100) >= part * 100) continue;
      for (const from of ['here', 'there'] as const) {
        const text = this.read(from, path);
        if (text !== this.#last(path)) this.#parcels.push({ path, from, text });
      }
    }
  }

  deliver(part = 1): void {
    const count = Math.ceil(this.#parcels.length * part);
    for (let parcels = 0; parcels < count; parcels++) {
      const [parcel] = this.#parcels.splice(this.random.below(this.#parcels.length), 1);
      if (parcel) this.#put(parcel);
    }
  }

  #last(path: string): string | null {
    return this.#common.get(path) ?? null;
  }

  #agree(path: string, text: string | null): void {
    if (text === null) this.#common.delete(path);
    else this.#common.set(path, text);
  }

  #put({ path, from, text }: Parcel): void {
    const [sent, present] = [this.read(from, path), this.read(other[from], path)];
    const last = this.#last(path);
    if (sent === present) this.#agree(path, sent);
    else if (present === last && sent !== last) {
      this.write(other[from], path, text);
      this.#agree(path, text);
    } else if (sent !== last) this.#keepBoth(path, from, sent, present);
  }

  #keepBoth(path: string, from: Side, sent: string | null, present: string | null): void {
    const kept = sent ?? present;
    if (sent !== null && present !== null) {
      const { stem, extension } = splitExtension(path);
      let copy = `${stem} (conflict)${extension}`;
      while (this.read('here', copy) !== null || this.read('there', copy) !== null) copy = copy.replace(')', '+)');
      for (const side of ['here', 'there'] as const) this.write(side, copy, present);
      this.#agree(copy, present);
    }
    if (present !== kept) this.write(other[from], path, kept);
    if (sent !== kept) this.write(from, path, kept);
    this.#agree(path, kept);
  }
}
