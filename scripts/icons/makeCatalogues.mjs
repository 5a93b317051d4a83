// Writes the icon and emoji catalogues that the page reads into static/. Run it after changing a version in
// package.json, and commit what it wrote:  cd scripts/icons && npm ci && npm run make

import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { icons as phosphorIcons } from '@phosphor-icons/core';

const packages = new URL('node_modules/', import.meta.url);
const target = new URL('../../static/', import.meta.url);

const readText = (path) => readFileSync(new URL(path, packages), 'utf8');
const readJson = (path) => JSON.parse(readText(path));

/** Object with its keys in code point order, so that the files only change where the icons do. */
const sorted = (entries) => Object.fromEntries([...entries].sort(([a], [b]) => (a < b ? -1 : 1)));

const mapValues = (object, change) => sorted(Object.entries(object).map(([key, value]) => [key, change(value, key)]));

/** Markup of a drawing that its package lists as `[element, attributes]` pairs. */
const nodesMarkup = (nodes) =>
  nodes
    .map(([element, attributes]) => {
      const written = Object.entries(attributes).map(([name, value]) => ` ${name}="${value}"`);
      return `<${element}${written.join('')}/>`;
    })
    .join('');

/** What stands inside the `svg` element, without blanks between the elements. */
const innerMarkup = (svg) =>
  svg
    .replace(/^[\s\S]*?<svg[^>]*>|<\/svg>\s*$/g, '')
    .replace(/\s*(\/?>)\s*/g, '$1')
    .replace(/\s+/g, ' ')
    .trim();

/** Search words as one lower-case text. Entries in asterisks are release marks, not words. */
function searchWords(tags) {
  const words = tags.map((tag) => String(tag).trim().toLowerCase()).filter((tag) => tag && !/^\*.+\*$/.test(tag));
  return [...new Set(words)].join(' ');
}

const lucideDrawing = (name) => innerMarkup(readText(`lucide-static/icons/${name}.svg`));

function lucide() {
  const names = Object.keys(readJson('lucide-static/icon-nodes.json'));
  return {
    glyphs: sorted(names.map((name) => [name, lucideDrawing(name)])),
    tags: mapValues(readJson('lucide-static/tags.json'), searchWords),
  };
}

/** Lucide ships a renamed glyph under its former name too, with the same drawing. */
function lucideAliases(glyphs) {
  const presentNames = new Map(Object.entries(glyphs).map(([name, markup]) => [markup, name]));
  const formerNames = readdirSync(new URL('lucide-static/icons/', packages))
    .map((file) => file.replace(/\.svg$/, ''))
    .filter((name) => !Object.hasOwn(glyphs, name));
  return sorted(
    formerNames.map((name) => {
      const present = presentNames.get(lucideDrawing(name));
      if (!present) throw new Error(`No present glyph is drawn like "${name}"`);
      return [name, present];
    }),
  );
}

function tabler() {
  const glyphs = mapValues(readJson('@tabler/icons/tabler-nodes-outline.json'), nodesMarkup);
  const about = readJson('@tabler/icons/icons.json');
  return { glyphs, tags: mapValues(glyphs, (_, name) => searchWords(about[name]?.tags ?? [])) };
}

function phosphor() {
  const drawing = ({ name }) => [name, innerMarkup(readText(`@phosphor-icons/core/assets/regular/${name}.svg`))];
  return {
    glyphs: sorted(phosphorIcons.map(drawing)),
    tags: sorted(phosphorIcons.map(({ name, tags }) => [name, searchWords(tags)])),
  };
}

/** In the order of emoji keyboards. Those without a group are halves of flags. */
const emoji = () =>
  readJson('emojibase-data/en/data.json')
    .filter(({ group }) => group !== undefined)
    .sort((a, b) => a.order - b.order)
    .map(({ emoji, label, tags }) => ({ u: emoji, l: label, t: searchWords(tags) }));

const lu = lucide();
const tb = tabler();
const ph = phosphor();
const emojis = emoji();

const files = {
  'icons.json': lu.glyphs,
  'icons-tb.json': tb.glyphs,
  'icons-ph.json': ph.glyphs,
  'icon-tags-lu.json': lu.tags,
  'icon-tags-tb.json': tb.tags,
  'icon-tags-ph.json': ph.tags,
  'icon-aliases-lu.json': lucideAliases(lu.glyphs),
  'icon-counts.json': mapValues(
    { lu: lu.glyphs, tb: tb.glyphs, ph: ph.glyphs, emoji: emojis },
    (family) => Object.keys(family).length,
  ),
  'emoji.json': emojis,
};

for (const [name, content] of Object.entries(files)) {
  const text = JSON.stringify(content);
  writeFileSync(new URL(name, target), text);
  console.log(`${name}: ${Object.keys(content).length} entries, ${Math.round(text.length / 1024)} KB`);
}
