import type { NoteIndex } from '../../index/noteIndex';
import { isList, textOf } from '../cellValues';
import type { FileRow } from '../fileRows';
import { fileFields, propertyCell, textCell } from '../rowValues';
import { type Builtin, fileTests, functions, type Getter, join, methods } from './functions';
import { type Expression, ExpressionProblem, parseExpression } from './parseExpression';

type Call = Extract<Expression, { kind: 'call' }>;

/** The getter of what has no value. */
export const nothing: Getter = () => null;

/**
 * What the names in a base's expressions mean. It turns their trees into getters, out of a fixed set of functions:
 * no name is ever looked up on an object of the program. All methods fail with an `ExpressionProblem`.
 */
export class Scope {
  /** Null while a formula is being read, which is when it can meet itself. */
  private readonly formulaGetters = new Map<string, Getter | ExpressionProblem | null>();

  constructor(
    private readonly index: NoteIndex,
    private readonly formulas: ReadonlyMap<string, string>,
    /** The note that shows the base. */
    private readonly thisRow: FileRow | null,
  ) {}

  expression(source: string): Getter {
    return this.compile(parseExpression(source));
  }

  /** The values of "note.<key>", "formula.<name>" or "file.<field>". */
  column(id: string): Getter {
    const dot = id.indexOf('.');
    const name = id.slice(dot + 1);
    if (id.startsWith('formula.')) return this.formula(name);
    if (id.startsWith('note.')) return (row) => propertyCell(row, name, this.index);
    const field = fileFields.get(name);
    if (!field) throw new ExpressionProblem(`a file has no “${name}”`);
    return (row) => field(row, this.index);
  }

  private formula(name: string): Getter {
    if (!this.formulaGetters.has(name)) {
      this.formulaGetters.set(name, null);
      this.formulaGetters.set(name, this.readFormula(name));
    }
    const getter = this.formulaGetters.get(name) ?? new ExpressionProblem(`the formula “${name}” depends on itself`);
    if (getter instanceof ExpressionProblem) throw getter;
    return getter;
  }

  private readFormula(name: string): Getter | ExpressionProblem {
    const source = this.formulas.get(name);
    if (source === undefined) return new ExpressionProblem(`there is no formula “${name}”`);
    try {
      return source.trim() === '' ? nothing : memoizedPerRow(this.expression(source));
    } catch (error) {
      if (error instanceof ExpressionProblem) return error;
      throw error;
    }
  }

  private compile(tree: Expression): Getter {
    switch (tree.kind) {
      case 'literal': {
        const value = typeof tree.value === 'string' ? textCell(tree.value, this.index) : tree.value;
        return () => value;
      }
      case 'list': {
        const items = tree.items.map((item) => this.compile(item));
        // One level only: lists of lists could grow without measure.
        return (row) => items.map((item) => item(row)).map((value) => (isList(value) ? textOf(value) : value));
      }
      case 'name':
        if (tree.name === 'this') return this.ofThis(this.column('file.file'));
        return this.column(tree.name === 'file' ? 'file.file' : `note.${tree.name}`);
      case 'member':
        return this.member(tree.of, tree.name);
      case 'call':
        return this.call(tree);
    }
  }

  private member(of: Expression, name: string): Getter {
    if (isNamed(of, 'this')) return this.ofThis(this.compile({ kind: 'name', name }));
    const root = rootOf(of);
    if (root) return this.from(of, this.column(`${root}.${name}`));
    if (name !== 'length') throw new ExpressionProblem(`“.${name}” is not known`);
    const get = this.compile(of);
    return (row) => {
      const value = get(row);
      return isList(value) ? value.length : textOf(value).length;
    };
  }

  private call({ on, name, args }: Call): Getter {
    if (!on) return this.apply(name === '+' && args.some(hasQuotedText) ? join : functions.get(name), name, args);
    const makeTest = rootOf(on) === 'file' ? fileTests.get(name) : undefined;
    if (!makeTest) return this.apply(methods.get(name), name, [on, ...args.map(asWritten)]);
    const tests = args.map(asWritten).map((arg): Getter => {
      const wanted = this.compile(arg);
      if (arg.kind === 'literal') return makeTest(textCell(String(arg.value), this.index), this.index);
      return (row) => makeTest(wanted(row), this.index)(row);
    });
    const [first] = tests;
    if (!first) throw new ExpressionProblem(`“${name}” needs a value`);
    return this.from(on, tests.length === 1 ? first : (row) => tests.some((test) => test(row)));
  }

  private apply(builtin: Builtin | undefined, name: string, args: readonly Expression[]): Getter {
    if (!builtin) throw new ExpressionProblem(`there is no function “${name}”`);
    if (args.length < builtin.least) throw new ExpressionProblem(`“${name}” needs more values`);
    if (args.length > builtin.most) throw new ExpressionProblem(`“${name}” takes fewer values`);
    const [a = nothing, b = nothing, c = nothing] = args.map((arg) => this.compile(arg));
    return builtin.make(a, b, c);
  }

  /** `file.name` is the row's, `this.file.name` that of the note which shows the base. */
  private from(root: Expression, get: Getter): Getter {
    return root.kind === 'name' ? get : this.ofThis(get);
  }

  private ofThis(get: Getter): Getter {
    const value = this.thisRow && get(this.thisRow);
    return () => value;
  }
}

function isNamed(tree: Expression, name: string): boolean {
  return tree.kind === 'name' && tree.name === name;
}

/** "note", "file" or "formula", where the tree is just that, with or without `this.` before it. */
function rootOf(tree: Expression): string | null {
  const isName = tree.kind === 'name' || (tree.kind === 'member' && isNamed(tree.of, 'this'));
  return isName && ['note', 'file', 'formula'].includes(tree.name) ? tree.name : null;
}

/** Whether a text in quotes is, or may be, a part of what a tree joins. */
function hasQuotedText(tree: Expression): boolean {
  if (tree.kind === 'literal') return typeof tree.value === 'string';
  return tree.kind === 'call' && ['+', 'if'].includes(tree.name) && tree.args.some(hasQuotedText);
}

/** A number as it was spelled, where that says more. It still counts as the number wherever it meets one. */
function asWritten(tree: Expression): Expression {
  const isSpelled = tree.kind === 'literal' && tree.written !== undefined && tree.written !== String(tree.value);
  return isSpelled ? { kind: 'literal', value: tree.written } : tree;
}

/** Formulas that each name the one before twice would otherwise take for ever. */
function memoizedPerRow(get: Getter): Getter {
  let lastRow: FileRow | null = null;
  let value: ReturnType<Getter> = null;
  return (row) => {
    if (row !== lastRow) value = get(row);
    lastRow = row;
    return value;
  };
}
