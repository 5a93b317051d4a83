import { expressionDepthLimit, expressionLengthLimit } from '../../../../src/shared/fileLimits';
/** Why an expression can't be used, in words for whoever wrote it. */
export class ExpressionProblem extends Error {}

export type Expression =
  /** `written` is a number's own spelling: "0049" is more than 49 to somebody who looks for a phone number. */
  | { readonly kind: 'literal'; readonly value: null | boolean | number | string; readonly written?: string }
  | { readonly kind: 'list'; readonly items: readonly Expression[] }
  | { readonly kind: 'name'; readonly name: string }
  | { readonly kind: 'member'; readonly of: Expression; readonly name: string }
  /** Operators are calls too, under their sign. */
  | {
      readonly kind: 'call';
      readonly on: Expression | null;
      readonly name: string;
      readonly args: readonly Expression[];
    };

interface Token {
  readonly kind: 'number' | 'text' | 'name' | 'sign';
  readonly text: string;
}

const tokenPatterns: readonly (readonly [Token['kind'], RegExp])[] = [
  ['number', /(?:\d+(?:\.(?![a-df-z_])\d*)?|\.\d+)(?:e[+-]?\d+)?/iy],
  ['text', /"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'/sy],
  ['name', /[\p{L}_$][\p{L}\p{M}\p{N}_$]*/uy],
  ['sign', /[=!<>]=|&&|\|\||[-+*/%!<>()[\].,]/y],
];

/** From the loosest to the tightest. */
const operatorLevels = [['||'], ['&&'], ['==', '!='], ['<', '<=', '>', '>='], ['+', '-'], ['*', '/', '%']];

const constants = new Map([
  ['true', true],
  ['false', false],
  ['null', null],
]);

const escapes = new Map(Object.entries({ n: '\n', r: '\r', t: '\t', b: '\b', f: '\f' }));

/** The tree of an expression. Fails with an `ExpressionProblem`. */
export function parseExpression(source: string): Expression {
  return new Parser(tokensOf(source)).whole();
}

/** The text that a literal in double or single quotes stands for. */
export function unquoted(literal: string): string {
  return literal.slice(1, -1).replace(/\\(u[\da-fA-F]{4}|.)/gs, (_, code: string) => {
    return code.length > 1 ? String.fromCharCode(Number.parseInt(code.slice(1), 16)) : (escapes.get(code) ?? code);
  });
}

function tokensOf(source: string): Token[] {
  const tokens: Token[] = [];
  for (let rest = source.trim(); rest !== ''; ) {
    const token = firstToken(rest);
    if (tokens.push(token) > expressionLengthLimit) throw new ExpressionProblem('it is too long');
    rest = rest.slice(token.text.length).trimStart();
  }
  return tokens;
}

function firstToken(source: string): Token {
  for (const [kind, pattern] of tokenPatterns) {
    pattern.lastIndex = 0;
    const [text] = pattern.exec(source) ?? [];
    if (text) return { kind, text };
  }
  const [character] = source;
  throw new ExpressionProblem(/^["']/.test(source) ? 'a quote is not closed' : `“${character}” means nothing here`);
}

class Parser {
  private at = 0;
  private depth = 0;

  constructor(private readonly tokens: readonly Token[]) {}

  whole(): Expression {
    const expression = this.binary();
    if (this.at < this.tokens.length) throw this.unexpected();
    return expression;
  }

  private binary(level = 0): Expression {
    const signs = operatorLevels[level];
    if (!signs) return this.unary();
    let left = this.binary(level + 1);
    for (let name = this.take(...signs); name; name = this.take(...signs)) {
      left = { kind: 'call', on: null, name, args: [left, this.binary(level + 1)] };
    }
    return left;
  }

  private unary(): Expression {
    if (++this.depth > expressionDepthLimit) throw new ExpressionProblem('it is nested too deeply');
    const sign = this.take('!', '-', '+');
    const expression = sign ? signed(sign, this.unary()) : this.postfix();
    this.depth--;
    return expression;
  }

  private postfix(): Expression {
    let of = this.primary();
    for (let sign = this.take('.', '['); sign; sign = this.take('.', '[')) {
      if (sign === '[') {
        of = { kind: 'member', of, name: unquoted(this.next('text')) };
        this.close(']');
      } else {
        const name = this.next('name');
        of = this.take('(') ? { kind: 'call', on: of, name, args: this.items(')') } : { kind: 'member', of, name };
      }
    }
    return of;
  }

  private primary(): Expression {
    if (this.take('[')) return { kind: 'list', items: this.items(']') };
    if (this.take('(')) {
      const inner = this.binary();
      this.close(')');
      return inner;
    }
    const kind = this.tokens[this.at]?.kind;
    if (kind === 'text') return { kind: 'literal', value: unquoted(this.next(kind)) };
    if (kind === 'number') {
      const written = this.next(kind);
      return { kind: 'literal', value: Number(written), written };
    }
    const name = this.next('name');
    if (this.take('(')) return { kind: 'call', on: null, name, args: this.items(')') };
    const value = constants.get(name);
    return value === undefined ? { kind: 'name', name } : { kind: 'literal', value };
  }

  private items(end: string): Expression[] {
    if (this.take(end)) return [];
    const items = [this.binary()];
    while (this.take(',')) items.push(this.binary());
    this.close(end);
    return items;
  }

  private take(...signs: readonly string[]): string | null {
    const token = this.tokens[this.at];
    return token?.kind === 'sign' && signs.includes(token.text) ? this.next('sign') : null;
  }

  private close(sign: string): void {
    if (!this.take(sign)) throw this.unexpected();
  }

  private next(kind: Token['kind']): string {
    const token = this.tokens[this.at];
    if (token?.kind !== kind) throw this.unexpected();
    this.at++;
    return token.text;
  }

  private unexpected(): ExpressionProblem {
    const token = this.tokens[this.at];
    return new ExpressionProblem(token ? `“${token.text}” is not expected there` : 'it ends too early');
  }
}

function signed(sign: string, operand: Expression): Expression {
  if (sign === '!') return { kind: 'call', on: null, name: sign, args: [operand] };
  if (operand.kind === 'literal' && typeof operand.value === 'number') {
    return { kind: 'literal', value: sign === '-' ? -operand.value : operand.value, written: sign + operand.written };
  }
  return { kind: 'call', on: null, name: '*', args: [{ kind: 'literal', value: sign === '-' ? -1 : 1 }, operand] };
}
