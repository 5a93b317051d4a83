import { ParseContext } from '@codemirror/language';
import { onTestFinished } from 'vitest';

/** What CodeMirror gives its parser for a new state. */
const budgetMs = 20;

/** Until the test is over, that time has always run out after the parser's first step. */
export function starveParser(): void {
  const { prototype } = ParseContext;
  const work = Reflect.get(prototype, 'work');
  Reflect.set(prototype, 'work', function (this: ParseContext, until: unknown, upTo?: number) {
    return work.call(this, until === budgetMs ? () => true : until, upTo);
  });
  onTestFinished(() => void Reflect.set(prototype, 'work', work));
}
