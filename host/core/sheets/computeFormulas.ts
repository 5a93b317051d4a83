/*
 * Computes a sheet's formulas from the typed texts. Asking for a cell first works off the formulas
 * it depends on, using an explicit stack, and then evaluates its own syntax tree with their stored
 * results. All cells share one computation, so each result is reused and the reading limit counts
 * for the whole sheet.
 */
import { isRange, parse, tokenize } from '@borgar/fx';
import { formulaReadLimit } from '../../../src/shared/fileLimits';
import { numberReader, type ReadNumber } from '../../../src/shared/text/writtenNumbers';
import { applyOperator, callFunction, errors, type Scalar, scalarOf, type Value } from './formulaValues';
import { isFormula, rangeOf } from './references';

type Expression = ReturnType<typeof parse>;
type CellPosition = readonly [row: number, col: number];

/**
 * Lets signs share the operator code: -A1 becomes A1 * -1, and 50% becomes 50 / 100. An operator
 * that isn't listed, such as a leading plus, leaves its value as it is.
 */
const unaryAsBinary: Readonly<Record<string, readonly [operator: string, right: number]>> = {
  '-': ['*', -1],
  '%': ['/', 100],
};

class Computation {
  /**
   * Undefined means not begun. A begun formula holds a placeholder error until its result replaces
   * it.
   */
  private readonly results: Scalar[][] = [];
  private readonly width: number;
  /**
   * Grows over all formulas and is never reset. A range counts both when its waiting cells are
   * looked for and when its values are read.
   */
  private reads = 0;
  private readonly readNumber: ReadNumber;

  constructor(private readonly cells: readonly (readonly string[])[]) {
    this.width = cells.reduce((most, row) => Math.max(most, row.length), 0);
    this.readNumber = numberReader(cells);
  }

  valueAt(row: number, col: number): Scalar {
    // While a formula is evaluated, the cells it was waiting for have results already, so this
    // doesn't start a nested run for them.
    if (this.isWaiting(row, col)) this.compute([row, col]);
    const text = this.cells[row]?.[col] ?? '';
    if (isFormula(text)) return this.results[row]?.[col] ?? null;
    return text === '' ? null : (this.readNumber(text, col) ?? text);
  }

  private isWaiting(row: number, col: number): boolean {
    return this.results[row]?.[col] === undefined && isFormula(this.cells[row]?.[col] ?? '');
  }

  /** What a formula names comes first. With a stack of its own, since a chain may be as long as the sheet. */
  private compute(start: CellPosition): void {
    const stack = [this.begin(start)];
    // With A1 "=B1" and B1 "=2", A1 is begun, yields B1 and stays below it. B1 is stored and
    // popped, then A1's generator goes on, finds nothing more and A1 is evaluated.
    for (let top = stack.at(-1); top; top = stack.at(-1)) {
      const next = top.waiting.next();
      if (!next.done) {
        stack.push(this.begin(next.value));
        continue;
      }
      this.store(top.place, this.resultOf(top.tokens));
      stack.pop();
    }
  }

  /**
   * The placeholder must be stored before anything is waited for. With A1 "=B1" and B1 "=A1", B1
   * then finds A1 no longer waiting and reads the error, where otherwise the two would push each
   * other forever.
   */
  private begin(place: CellPosition) {
    // Whoever reads the cell before it is done is part of a ring.
    this.store(place, errors.ref);
    const tokens = tokenize(this.cells[place[0]]?.[place[1]] ?? '');
    return { place, tokens, waiting: this.waitingIn(tokens) };
  }

  /** Cells that a formula names, each as long as it still waits when its turn comes. */
  private *waitingIn(tokens: ReturnType<typeof tokenize>): Generator<CellPosition, undefined> {
    for (const { value } of tokens.filter(isRange)) {
      const area = this.areaOf(value);
      for (let row = area?.top ?? 0; area && row < area.bottom; row++) {
        // Checked only when reached: for "=B1+C1" where B1 names C1, C1 is done by the time B1 is,
        // and must not be begun again.
        for (let col = area.left; col < area.right; col++) if (this.isWaiting(row, col)) yield [row, col];
      }
    }
  }

  private store([row, col]: CellPosition, result: Scalar): void {
    this.results[row] ??= [];
    this.results[row][col] = result;
  }

  private resultOf(tokens: ReturnType<typeof tokenize>): Scalar {
    try {
      // A formula whose result is empty, such as one naming a blank cell, gives 0.
      const result = scalarOf(this.evaluate(parse(tokens))) ?? 0;
      // Checked after evaluating, since that also reads. Past the limit even "=1+1" gets this
      // error.
      return this.reads > formulaReadLimit ? errors.calc : result;
    } catch {
      return errors.error;
    }
  }

  /** The cells of a range, which ends where the data does. Null when all formulas together have read too many. */
  private areaOf(reference: string) {
    const range = this.reads > formulaReadLimit ? null : rangeOf(reference);
    if (!range) return null;
    const [top, left] = [range.top ?? 0, range.left ?? 0];
    // Bottom and right are exclusive. In a sheet of three rows, A1:A10 ends at 3, while A10 alone
    // keeps one row, 9 to 10, which reads as empty. An open end counts as Infinity and so stops at
    // the data.
    const bottom = Math.max(top + 1, Math.min((range.bottom ?? Infinity) + 1, this.cells.length));
    const right = Math.max(left + 1, Math.min((range.right ?? Infinity) + 1, this.width));
    this.reads += (bottom - top) * (right - left);
    return this.reads > formulaReadLimit ? null : { top, left, bottom, right };
  }

  private valuesIn(reference: string): Scalar[][] | null {
    const area = this.areaOf(reference);
    if (!area) return null;
    const rows: Scalar[][] = [];
    for (let row = area.top; row < area.bottom; row++) {
      const values: Scalar[] = [];
      for (let col = area.left; col < area.right; col++) values.push(this.valueAt(row, col));
      rows.push(values);
    }
    return rows;
  }

  private evaluate(node: Expression | undefined): Value {
    switch (node?.type) {
      case 'Literal':
        return node.value;
      case 'ErrorLiteral':
        return Object.values(errors).find(({ message }) => message === node.value) ?? errors.value;
      case 'ReferenceIdentifier': {
        if (node.kind === 'name') return errors.name;
        // A reference with a colon stays a grid, so that a function gets all its cells; a single
        // cell becomes a plain value.
        const values = this.valuesIn(node.value) ?? errors.ref;
        return node.value.includes(':') ? values : scalarOf(values);
      }
      case 'ArrayExpression':
        return node.elements.map((row) => row.map((element) => scalarOf(this.evaluate(element))));
      case 'UnaryExpression': {
        const binary = unaryAsBinary[node.operator];
        const value = this.evaluate(node.arguments[0]);
        return binary ? applyOperator(binary[0], value, binary[1]) : value;
      }
      case 'BinaryExpression':
        return applyOperator(node.operator, this.evaluate(node.arguments[0]), this.evaluate(node.arguments[1]));
      case 'CallExpression':
        return callFunction(
          node.callee.name,
          node.arguments.map((argument) => (argument ? this.evaluate(argument) : undefined)),
        );
      default:
        return errors.name;
    }
  }
}

/** The value of every cell, given what was typed. A formula that can't be computed has an error for its value. */
export function computeFormulas(cells: readonly (readonly string[])[]): Scalar[][] {
  const computation = new Computation(cells);
  return cells.map((texts, row) => texts.map((_, col) => computation.valueAt(row, col)));
}
