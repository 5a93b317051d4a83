import type { BaseDiagnostic } from '../../../src/bridge/records/bases';
import type { Getter } from './expressions/functions';
import { ExpressionProblem } from './expressions/parseExpression';
import { lineAt } from './file/yamlData';

/** The diagnostics about a base, or about one of its views, each once. */
export class Diagnostics {
  readonly all: BaseDiagnostic[] = [];

  constructor(private readonly source: string) {}

  /** `written` is the text of the source that it is about. */
  add(code: string, message: string, written: string): void {
    if (this.all.some((known) => known.message === message)) return;
    const position = this.source.indexOf(written);
    this.all.push({ code, message, ...(position >= 0 && { line: lineAt(this.source, position) }) });
  }

  /** The getter, or null and a diagnostic when it can't be made. */
  attempt(subject: string, written: string, make: () => Getter): Getter | null {
    try {
      return make();
    } catch (error) {
      if (!(error instanceof ExpressionProblem)) throw error;
      this.add('base_expression', `${subject} can't be used: ${error.message}.`, written);
      return null;
    }
  }
}
