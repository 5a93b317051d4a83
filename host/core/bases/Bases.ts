import type { BaseResult, QueryResult } from '../../../src/bridge/records/bases';
import { failure } from '../failures';
import type { NoteIndex } from '../index/noteIndex';
import { vaultSchema } from '../properties/propertySchema';
import type { Vault } from '../vault';
import { Diagnostics } from './Diagnostics';
import { evaluateView } from './evaluateView';
import { Scope } from './expressions/Scope';
import { type Base, readBase, readView } from './file/readBase';
import { SyntaxProblem } from './file/yamlData';
import { fileRows } from './fileRows';
import { rowFilter } from './rowFilter';

/** Evaluates bases over one vault. `thisPath` is the note that shows the base. */
export class Bases {
  private readonly schema: ReturnType<typeof vaultSchema>;
  /** An open view is evaluated again after every change of the vault, mostly from the same source. */
  private last: Base | null = null;

  constructor(
    private readonly vault: Vault,
    private readonly index: NoteIndex,
  ) {
    this.schema = vaultSchema(vault);
  }

  /** One view, the last for a number beyond it. What is wrong with the source is a diagnostic, never a failure. */
  evaluate(source: string, thisPath: string | null, view: number): BaseResult {
    try {
      return this.result(this.read(source), thisPath, view);
    } catch (error) {
      if (!(error instanceof SyntaxProblem)) throw error;
      const diagnostics = [{ code: 'base_syntax', message: `${error.message}.`, line: error.line }];
      return { tabs: [], views: [], formulas: [], formula_exprs: [], file_filters: null, diagnostics };
    }
  }

  /** The first view as a plain table; filters alone list names. It has no place for diagnostics, so a problem fails. */
  query(source: string, thisPath: string | null): QueryResult {
    if (source.trim() === '') return { columns: [], rows: [], total: 0 };
    const declared = this.evaluate(source, thisPath, 0);
    const isBare = declared.tabs.length === 0 && declared.file_filters !== null;
    const { views, diagnostics } = isBare
      ? this.result({ ...this.read(source), views: [readView(new Map([['order', ['file.name']]]))] }, thisPath, 0)
      : declared;
    const [view] = views;
    const problem = [...diagnostics, ...(view?.diagnostics ?? [])].find(({ code }) =>
      /^base_(?:syntax|expression)$/.test(code),
    );
    if (problem) throw failure(problem.message);
    if (!view) throw failure('This declares no view.');
    return { columns: view.columns.map(({ display_name }) => display_name), rows: view.rows, total: view.total };
  }

  private read(source: string): Base {
    if (this.last?.source !== source) this.last = readBase(source);
    return this.last;
  }

  private result(base: Base, thisPath: string | null, viewIndex: number): BaseResult {
    const { all, byPath } = fileRows(this.vault, this.index);
    const scope = new Scope(this.index, base.formulas, byPath.get(thisPath ?? '') ?? null);
    const diagnostics = new Diagnostics(base.source);
    for (const [name, text] of base.formulas) {
      diagnostics.attempt(`The formula “${name}”`, text, () => scope.column(`formula.${name}`));
    }
    const files = all.filter(rowFilter(base.filters, scope, diagnostics));
    const schema = this.schema();
    const view = base.views[Math.max(0, Math.min(viewIndex, base.views.length - 1))];
    return {
      tabs: base.views.map(({ config }) => config),
      views: view ? [evaluateView(view, { base, scope, index: this.index, files, schema })] : [],
      formulas: [...base.formulas.keys()],
      formula_exprs: [...base.formulas],
      file_filters: base.filters,
      diagnostics: diagnostics.all,
    };
  }
}
