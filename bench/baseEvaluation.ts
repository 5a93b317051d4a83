/*
 * Times the evaluation of one view in the host against a plain loop over the same data, all in
 * this process and without a browser. Seeded notes are kept as an array for the loop and written
 * as front matter to a memory store for the host, which is connected and rescanned before it is
 * asked. Two series follow, one with the notes untouched and one with an edit before each
 * evaluation.
 */
import { createHost } from '../host/core/createHost';
import { memoryFiles } from '../host/core/memoryFiles';
import type { BaseResult } from '../src/bridge/records/bases';
import { SeededRandom } from '../tests/support/seededRandom';
import type { Result } from './report';
import { interleaved } from './samples';
import { word } from './vault/noteText';

const noteCount = 10_000;

const source = `filters:
  and:
    - file.hasTag("book")
    - note.status != "cancelled"
    - note.pages > 100
views:
  - type: table
    order: [file.name, note.author, note.pages, note.status]
    sort:
      - { property: note.author, direction: ASC }
      - { property: note.pages, direction: DESC }
    groupBy: { property: note.status, direction: ASC }
`;

/** A filtered, sorted and grouped view in the host, against the same filter and sort written by hand over an array. */
export async function* baseEvaluation(): AsyncGenerator<Result> {
  const random = new SeededRandom(6);
  const notes = Array.from({ length: noteCount }, () => ({
    tags: [random.pick(['book', 'book', 'film']), word(random)],
    status: random.pick(['todo', 'doing', 'done', 'cancelled']),
    author: `${word(random)} ${word(random)}`,
    pages: random.below(600),
  }));
  const files = memoryFiles();
  notes.forEach((note, index) => {
    // JSON values are also valid YAML, so the list of tags and the quoted strings can stand in the
    // front matter as they are.
    const lines = Object.entries(note).map(([key, value]) => `${key}: ${JSON.stringify(value)}\n`);
    files.write(`Shelf ${index % 20}/Note ${index}.md`, new TextEncoder().encode(`---\n${lines.join('')}---\n`));
  });
  const host = createHost(files).connect(null, () => {});
  await host.request('host.rescan', [false]);

  const { compare } = new Intl.Collator('en', { numeric: true });
  const byHand = () =>
    notes
      .filter(({ tags, status, pages }) => tags.includes('book') && status !== 'cancelled' && pages > 100)
      .sort((a, b) => compare(a.author, b.author) || b.pages - a.pages);
  const evaluate = () => host.call('base', [source, null, 0]) as BaseResult;
  // Compares the counts, not the order. With different counts the two sides would do different
  // work, and their times could not be compared.
  if (evaluate().views[0]?.total !== byHand().length) throw new Error('The view and the loop keep different notes.');

  const samples = await interleaved(30, timed(evaluate), timed(byHand));
  // An open view is evaluated again after each edit of a cell.
  const afterEdit = () => {
    // Runs before `timed` starts its clock, so the write itself is not measured. Neither filter
    // nor sort uses `read`, so the loop over the unchanged array still does the same work.
    host.call('propSet', ['Shelf 0/Note 0.md', 'read', random.below(1e9)]);
    return timed(evaluate)();
  };
  const edited = await interleaved(30, afterEdit, timed(byHand));
  yield* [
    { name: '10,000 notes, against a loop by hand', unit: 'ms', ...samples, limit: { ratio: 5 } },
    { name: 'the same after a note has changed', unit: 'ms', ...edited, limit: { ratio: 5 } },
  ];
}

function timed(work: () => unknown): () => Promise<number> {
  return async () => {
    const start = performance.now();
    work();
    return performance.now() - start;
  };
}
