import type { SeededRandom } from '../../tests/support/seededRandom';

const words =
  'a about after again all along already also always an and another any around as at away back be because before between book both bread but by call can city close cold come could day do door down draft each early easy end enough even evening every far few find first for from garden get give go good half hand have head hear help here home hour house how idea if in into it just keep kitchen know large last later lead leave left less letter light like line list little live long look lot make many market meet morning most move much must my name near need never new next night no not note now of off often old on once one only open or other our out over own page paper part people place plan play point put question quite rain read right river route room run same say second see send set share short should side since slow small so some soon spring start still stop story street summer take talk tell than that the their them then there these thing think this those though three through time to today together too town train travel tree try turn two under until up us use very visit wait walk want warm was water way we week well what when where which while who why will window winter with word work would write year yet you your'.split(
    ' ',
  );

/** Lie beside the notes, which show them. */
export const pictureNames = Array.from({ length: 100 }, (_, index) => `Picture ${index + 1}.svg`);
export const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="320" height="200"><path d="M0 200 160 0l160 200z"/></svg>`;

/** The parts of a note, each as often as it stands here. */
const parts = [
  ...[paragraph, paragraph, paragraph, paragraph, paragraph, paragraph, paragraph, paragraph],
  ...[list, list, list, tasks, tasks, quote, callout, code, table, formula, embeddedPicture],
] as const;

/** A note as people write them, of at least so many characters. `links` are names of other notes. */
export function noteText(random: SeededRandom, title: string, links: readonly string[], length: number): string {
  const blocks = [`---\ntags: [${word(random)}, ${word(random)}]\n---\n\n# ${title}`];
  for (let written = 0; written < length; written += (blocks.at(-1)?.length ?? 0) + 2) {
    const isHeading = random.below(6) === 0;
    blocks.push(isHeading ? `## ${sentence(random, 3, [])}` : random.pick(parts)(random, links));
  }
  return `${blocks.join('\n\n')}\n`;
}

export function word(random: SeededRandom): string {
  return words[random.below(words.length)] ?? '';
}

function paragraph(random: SeededRandom, links: readonly string[]): string {
  return repeat(2 + random.below(4), () => sentence(random, 6 + random.below(12), links)).join(' ');
}

function list(random: SeededRandom, links: readonly string[]): string {
  return repeat(3 + random.below(5), () => `- ${sentence(random, 5, links)}`).join('\n');
}

function tasks(random: SeededRandom, links: readonly string[]): string {
  return repeat(2 + random.below(4), () => `- [${random.pick([' ', 'x'])}] ${sentence(random, 6, links)}`).join('\n');
}

function quote(random: SeededRandom, links: readonly string[]): string {
  return `> ${sentence(random, 14, links)}`;
}

function callout(random: SeededRandom, links: readonly string[]): string {
  return `> [!${random.pick(['tip', 'note', 'warning'])}] ${word(random)}\n> ${sentence(random, 12, links)}`;
}

function table(random: SeededRandom, links: readonly string[]): string {
  const row = () => `| ${word(random)} | ${sentence(random, 3, links)} | ${random.below(100)} |`;
  return [row(), '| --- | --- | --: |', ...repeat(2 + random.below(5), row)].join('\n');
}

function formula(random: SeededRandom): string {
  return `$$\n${word(random)} = \\frac{${random.below(100)}}{x}\n$$`;
}

function embeddedPicture(random: SeededRandom): string {
  return `![[${pictureNames[random.below(pictureNames.length)]}]]`;
}

function code(random: SeededRandom): string {
  return `\`\`\`\n${word(random)} = ${word(random)}(${random.below(100)})\n\`\`\``;
}

/** Now and then a word is set off in some way. */
function sentence(random: SeededRandom, length: number, links: readonly string[]): string {
  const text = repeat(length, () => (random.below(25) === 0 ? marked(random, links) : word(random))).join(' ');
  return `${text.charAt(0).toUpperCase()}${text.slice(1)}.`;
}

function marked(random: SeededRandom, links: readonly string[]): string {
  const text = word(random);
  const link = links[random.below(Math.max(1, links.length))] ?? text;
  return random.pick([
    `**${text}**`,
    `*${text}*`,
    `\`${text}\``,
    `#${text}`,
    `[[${link}]]`,
    `[${text}](https://${text}.example)`,
    `https://${text}.example/${text}`,
    `$${text}^2$`,
    `==${text}==`,
  ]);
}

function repeat(times: number, make: () => string): string[] {
  return Array.from({ length: times }, make);
}
