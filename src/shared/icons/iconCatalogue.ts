import { isPlainObject } from '../recordRules';
import { emojiFamily, iconFamilyById } from './iconFamilies';

/** How icons reach files that only the host can give. */
export interface IconFiles {
  /** Text of a catalogue file that ships with the page, such as "icons.json". May throw. */
  readonly readText: (name: string) => string;
  /** Address of a picture in the vault's icon folder. */
  readonly imageUrl: (file: string) => string;
}

export interface EmojiEntry {
  /** The emoji itself. */
  readonly u: string;
  readonly l: string;
  /** Search words, separated by blanks. */
  readonly t: string;
}

type TextsByName = Readonly<Record<string, string>>;

let iconFiles: IconFiles | null = null;
const readFiles = new Map<string, unknown>();

/** Filled in once by the shell's start. Until then catalogues are empty, and are not remembered as such. */
export function provideIconFiles(files: IconFiles): void {
  iconFiles = files;
  readFiles.clear();
}

/** Address of an image icon's picture. */
export function iconImageUrl(file: string): string {
  return iconFiles?.imageUrl(file) ?? '';
}

/** Each file is read once; one that can't be read or parsed counts as empty from then on. */
function catalogueFile(name: string): unknown {
  if (!readFiles.has(name) && iconFiles) readFiles.set(name, parsedFile(name, iconFiles));
  return readFiles.get(name);
}

function parsedFile(name: string, files: IconFiles): unknown {
  try {
    return JSON.parse(files.readText(name));
  } catch (error) {
    console.error(`Icon catalogue ${name} can't be read`, error);
    return undefined;
  }
}

function textsByName(fileName: string | undefined): TextsByName {
  const content = fileName === undefined ? undefined : catalogueFile(fileName);
  return isPlainObject(content) ? (content as TextsByName) : {};
}

function ownText(texts: TextsByName, name: string): string | undefined {
  return Object.hasOwn(texts, name) ? texts[name] : undefined;
}

function glyphCatalogue(familyId: string): TextsByName {
  return familyId === emojiFamily ? {} : textsByName(iconFamilyById(familyId)?.catalogueFile);
}

/** The drawing of a glyph as SVG markup, if its family has one of that name. */
export function glyphMarkup(familyId: string, name: string): string | undefined {
  return ownText(glyphCatalogue(familyId), name);
}

/** The present name of a glyph that was renamed. */
export function renamedGlyph(familyId: string, name: string): string | undefined {
  return ownText(textsByName(iconFamilyById(familyId)?.aliasFile), name);
}

/** Names of all glyphs of a family, sorted; none for emoji. */
export function iconNames(familyId: string): string[] {
  return Object.keys(glyphCatalogue(familyId)).sort();
}

/** Search words of each glyph, separated by blanks. */
export function iconTags(familyId: string): TextsByName {
  return textsByName(iconFamilyById(familyId)?.tagsFile);
}

/** How many icons each family offers. */
export function iconCounts(): Readonly<Record<string, number>> {
  const content = catalogueFile('icon-counts.json');
  return isPlainObject(content) ? (content as Record<string, number>) : {};
}

export function emojiList(): readonly EmojiEntry[] {
  const content = catalogueFile('emoji.json');
  return Array.isArray(content) ? content : [];
}
