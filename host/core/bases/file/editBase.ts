import type { BaseEditOp, FilterNode } from '../../../../src/bridge/records/bases';
import { failure } from '../../failures';
import { writeLeaf } from '../expressions/plainForms';
import { columnId, readFilters } from './readBase';
import { rewriteYaml } from './rewriteYaml';
import { type Data, type DataMap, dataOf, listOf, mapOf, SyntaxProblem, sameData, scalarText } from './yamlData';

/** The source after all edits, in their order. Fails when one of them can't be made. */
export function editBase(source: string, edits: readonly BaseEditOp[]): string {
  try {
    return edits.reduce((text, edit) => rewriteYaml(text, (base) => edited(base, edit)), source);
  } catch (error) {
    if (!(error instanceof SyntaxProblem)) throw error;
    throw failure(`Line ${error.line} can't be read: ${error.message}.`);
  }
}

function edited(base: DataMap, edit: BaseEditOp): DataMap {
  const views = listOf(base.get('views'));
  const known = (index: number) => {
    if (Number.isInteger(index) && index >= 0 && index < views.length) return index;
    throw failure(`This base has no view number ${index + 1}.`);
  };
  const withViews = (list: readonly Data[]) => withKey(base, 'views', list);
  const withView = (index: number, key: string, value: unknown) => {
    return withViews(views.with(known(index), withViewKey(mapOf(views[index]), key, value)));
  };
  switch (edit.op) {
    case 'viewSet':
      return withView(edit.view, edit.key, edit.value);
    case 'viewRename':
      return withView(edit.view, 'name', edit.name);
    case 'viewAdd': {
      const at = typeof edit.after === 'number' ? known(edit.after) + 1 : views.length;
      return withViews(views.toSpliced(at, 0, dataOf({ type: edit.type, name: edit.name })));
    }
    case 'viewRemove':
      return withViews(views.toSpliced(known(edit.view), 1));
    case 'viewMove':
      return withViews(views.toSpliced(known(edit.view), 1).toSpliced(known(edit.to), 0, views[edit.view] ?? null));
    case 'displayName': {
      const key = [...mapOf(base.get('properties')).keys()].find((id) => columnId(id) === edit.id) ?? edit.id;
      return withPath(base, ['properties', key, 'displayName'], edit.value ?? null);
    }
    case 'fileFilters':
      return withFilters(base, edit.value ?? null);
    case 'formulaSet':
      return withPath(base, ['formulas', edit.name], edit.expr);
    case 'formulaRemove':
      return withPath(base, ['formulas', edit.name], null);
    default:
      throw failure('A base knows no such edit.');
  }
}

/** Null removes the key. */
function withKey(map: DataMap, key: string, value: Data): DataMap {
  const next = new Map(map);
  if (value === null) next.delete(key);
  else next.set(key, value);
  return next;
}

/** Sets a key below others; null removes it. A mapping that is left empty goes too. */
function withPath(map: DataMap, [key = '', ...rest]: readonly string[], value: Data): DataMap {
  if (rest.length === 0) return withKey(map, key, value);
  const inner = withPath(mapOf(map.get(key)), rest, value);
  return withKey(map, key, inner.size > 0 ? inner : null);
}

/** The keys that the file spells otherwise than the page sends them. */
const fileSpellings = new Map<string, (sent: Data) => Data>([
  ['sort', (sent) => (listOf(sent).length > 0 ? listOf(sent).map(sortData) : null)],
  ['groupBy', sortData],
  ['summaries', (sent) => (listOf(sent).length > 0 ? new Map(listOf(sent).map(pairData)) : null)],
]);

function withViewKey(view: DataMap, key: string, value: unknown): DataMap {
  const sent = dataOf(value);
  if (key === 'filters') return withFilters(view, sent === null ? null : (value as FilterNode));
  return withKey(view, key, sent === null ? null : (fileSpellings.get(key) ?? ((same) => same))(sent));
}

function sortData(sent: Data): Data {
  const sort = mapOf(sent);
  return dataOf({ property: sort.get('property'), direction: sort.get('descending') ? 'DESC' : 'ASC' });
}

function pairData(sent: Data): [string, Data] {
  const [column, value = null] = listOf(sent);
  return [scalarText(column) ?? '', value];
}

/** The filter editor sends both trees back, also one that it didn't change: that keeps its spelling. */
function withFilters(map: DataMap, tree: FilterNode | null): DataMap {
  const wanted = filterData(tree);
  return sameData(filterData(readFilters(map.get('filters'))), wanted) ? map : withKey(map, 'filters', wanted);
}

function filterData(node: FilterNode | null): Data {
  if (node === null) return null;
  if (node.node !== 'leaf') return new Map([[node.node, node.children.map(filterData)]]);
  return node.source || (node.leaf ? writeLeaf(node.leaf) : '');
}
