import { linkDestination, withoutAngleBrackets } from '../../../src/editor/dialect/linkDestination';
import { noteParser } from '../../../src/editor/dialect/noteParser';
import { pathInLink } from '../../../src/shared/text/linkText';
import { fileTarget } from '../render/NoteLinks';

const mayBeAddress = /\][(:]\s*(<[^<>\n]+>|(?:[^\s()]+|\([^\s()]*\))+)/g;

/**
 * The files that links, pictures and definitions like "[text](address)" and "[text]: address" may name in a text. Found without parsing, since every note is
 * read for them: some may stand in code.
 */
export function addressedNames(text: string): readonly string[] {
  return Array.from(text.matchAll(mayBeAddress), ([, source = '']) => nameOf(source)).filter(Boolean);
}

/** The text with other addresses for the files of these names. Code stays as it is. */
export function withAddresses(text: string, addresses: ReadonlyMap<string, string>): string {
  if (addresses.size === 0) return text;
  const places: { readonly from: number; readonly to: number; readonly address: string }[] = [];
  noteParser.parse(text).iterate({
    enter({ node, from, to }) {
      if (node.name !== 'URL' || !node.parent || linkDestination(node.parent)?.from !== from) return;
      const source = text.slice(from, to);
      const address = addresses.get(nameOf(source));
      const [place = ''] = /#[^>]*/.exec(source) ?? [];
      if (address !== undefined) places.push({ from, to, address: address + place });
    },
  });
  return places.reduceRight(
    (result, { from, to, address }) => result.slice(0, from) + address + result.slice(to),
    text,
  );
}

/** The way from a folder to a file, or to a folder with "/" at its end, as an address: "../b/My%20map.png". */
export function relativeAddress(folder: string, target: string): string {
  const from = folder.split('/').filter(Boolean);
  const to = target.split('/');
  let shared = 0;
  while (shared < from.length && shared < to.length - 1 && from[shared] === to[shared]) shared++;
  return [...from.slice(shared).map(() => '..'), ...to.slice(shared).map(encodedName)].join('/') || './';
}

/** Only what would end the address, or mean something else in it. */
function encodedName(name: string): string {
  return name
    .replace(/[\s%#?:$`<>\\]|&(?=\w+;)/g, encodeURIComponent)
    .replace(/[()]/g, (sign) => (sign === '(' ? '%28' : '%29'));
}

/** The file that the source of an address names; "" for the web, for apps, and for a place in the same note. */
function nameOf(source: string): string {
  // A "#" of the name is written "%23", and one behind "&" begins an entity.
  return pathInLink(fileTarget(withoutAngleBrackets(source).replace(/(?<!&)#.*/s, '')) ?? '');
}
