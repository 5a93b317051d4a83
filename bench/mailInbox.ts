/*
 * Times how long an inbox takes to show its first rows with 100,000 conversations against 100,
 * then scrolls the large one against plain rows. Each size gets a folder, a served vault and a
 * started page of its own, and both parts of the measurement use `openInbox`.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Page } from 'playwright';
import { mailboxPath } from '../host/core/mail/mailboxFile';
import { largeMailbox } from '../tests/support/smallMailbox';
import type { BenchContext } from './benchContext';
import { compareScrolling, plainListPage } from './longList';
import { startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const rounds = 20;

/** An inbox of 100,000 conversations: opened against one of 100, and scrolled through its pages against plain rows. */
export async function* mailInbox(context: BenchContext): AsyncGenerator<Result> {
  const pageWith = async (count: number) => {
    const folder = context.newFolder();
    mkdirSync(dirname(join(folder, mailboxPath)), { recursive: true });
    writeFileSync(join(folder, mailboxPath), JSON.stringify(largeMailbox(count)));
    const vault = await context.serve(folder);
    return startedPage(context, vault);
  };
  const [large, small] = [await pageWith(100_000), await pageWith(100)];
  const opened = await interleaved(
    rounds,
    () => openInbox(large),
    () => openInbox(small),
  );
  yield { name: 'opened, 100,000 against 100', unit: 'ms', ...opened, limit: { ratio: 1.5 } };
  // Only the small page is closed here. The large one is still to be scrolled, and
  // `compareScrolling` closes it together with the plain one.
  await small.context().close();
  const plain = await plainListPage(context);
  // Each round starts from a list that has only its first page.
  yield* await compareScrolling(large, plain, '.orvu-mail-list, body > main', () => openInbox(large));
}

/** Milliseconds from `mount` to the painted rows. */
function openInbox(page: Page): Promise<number> {
  return page.evaluate(async () => {
    // Leaves the inbox before the clock starts, so that a later round also times a change of view
    // and not a second mount of the same one.
    orvuContent.mount({ path: 'trash', surface: 'mail', editable: true });
    await painted();
    const start = performance.now();
    orvuContent.mount({ path: 'inbox', surface: 'mail', editable: true });
    // Waits for a paint at least once before it looks for rows. If none ever come, it is the time
    // limit in `main` that ends the wait.
    do await painted();
    while (!document.querySelector('.orvu-mail-row'));
    return performance.now() - start;
  });
}
