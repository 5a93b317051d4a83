import { isRange, parse, tokenize } from '@borgar/fx';
import { formulaReadLimit } from '../../../src/shared/fileLimits';
import { isCommaColumn } from '../../../src/shared/text/decimalComma';
import { applyOperator, callFunction, errors, type Scalar, scalarOf, typedValue, type Value } from './formulaValues';
import { isFormula, rangeOf } from './references';

type Expression = ReturnType<typeof parse>;
type CellPosition = readonly [row: number, col: number];

const unaryAsBinary: Readonly<Record<string, readonly [operator: string, right: number]>> = {
  '-': ['*', -1],
  '%': ['/', 100],
};

class Computation {
  private readonly results: Scalar[][] = [];
  private readonly width: number;
  private reads = 0;
  /** By column: whether its numbers have decimal commas. */
  private readonly commas: boolean[] = [];

  constructor(private readonly cells: readonly (readonly string[])[]) {
    this.width = cells.reduce((most, row) => Math.max(most, row.length), 0);
  }

  valueAt(row: number, col: number): Scalar {
    if (this.isWaiting(row, col)) this.compute([row, col]);
    const text = this.cells[row]?.[col] ?? '';
    return isFormula(text) ? (this.results[row]?.[col] ?? null) : typedValue(text, this.hasCommas(col));
  }

  private hasCommas(col: number): boolean {
    this.commas[col] ??= isCommaColumn(this.cells, col);
    return this.commas[col];
  }

  private isWaiting(row: number, col: number): boolean {
    return this.results[row]?.[col] === undefined && isFormula(this.cells[row]?.[col] ?? '');
  }

  /** What a formula names comes first. With a stack of its own, since a chain may be as long as the sheet. */
  private compute(start: CellPosition): void {
    const stack: { readonly place: CellPosition; tokens?: ReturnType<typeof tokenize> }[] = [{ place: start }];
    for (let top = stack.at(-1); top; top = stack.at(-1)) {
      const [row, col] = top.place;
      if (top.tokens || !this.isWaiting(row, col)) {
        if (top.tokens) this.store(top.place, this.resultOf(top.tokens));
        stack.pop();
        continue;
      }
      // Whoever reads the cell before it is done is part of a ring.
      this.store(top.place, errors.ref);
      top.tokens = tokenize(this.cells[row]?.[col] ?? '');
      for (const { value } of top.tokens.filter(isRange)) {
        this.mapRange(value, (...place) => this.isWaiting(...place) && stack.push({ place }));
      }
    }
  }

  private store([row, col]: CellPosition, result: Scalar): void {
    this.results[row] ??= [];
    this.results[row][col] = result;
  }

  private resultOf(tokens: ReturnType<typeof tokenize>): Scalar {
    try {
      const result = scalarOf(this.evaluate(parse(tokens))) ?? 0;
      return this.reads > formulaReadLimit ? errors.calc : result;
    } catch {
      return errors.error;
    }
  }

  /** A range ends where the data does. */
  private mapRange<T>(reference: string, read: (row: number, col: number) => T): T[][] | null {
    const range = this.reads > formulaReadLimit ? null : rangeOf(reference);
    if (!range) return null;
    const [top, left] = [range.top ?? 0, range.left ?? 0];
    const height = Math.max(1, Math.min((range.bottom ?? Infinity) + 1, this.cells.length) - top);
    const width = Math.max(1, Math.min((range.right ?? Infinity) + 1, this.width) - left);
    this.reads += height * width;
    if (this.reads > formulaReadLimit) return null;
    const rows: T[][] = [];
    for (let row = top; row < top + height; row++) {
      const values: T[] = [];
      for (let col = left; col < left + width; col++) values.push(read(row, col));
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
        const values = this.mapRange(node.value, (row, col) => this.valueAt(row, col)) ?? errors.ref;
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
