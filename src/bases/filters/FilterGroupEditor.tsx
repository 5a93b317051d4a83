/*
 * Draws a tree of filters recursively and turns what the user does into edits at a path. A group
 * draws its children, and a child that is a group draws the group editor again with its own index
 * added to the path. The components hold no state: changes leave through the `edit` callback that
 * is handed down unchanged, and the new tree comes back as props.
 */
import type { FilterLeaf, FilterNode } from '../../bridge/records/bases';
import { IconButton } from '../../shared/controls/IconButton';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { TextButton } from '../../shared/controls/TextButton';
import { ConditionRow, type FilterProperties } from './ConditionRow';
import { coerceLeaf, groupLabels } from './filterOperators';
import type { FilterGroup } from './filterTree';

/** Changes the node at a path of child indices; null removes it. */
export type EditFilter = (path: readonly number[], change: (node: FilterNode) => FilterNode | null) => void;

interface FilterPosition {
  /**
   * Empty for the root group; [1, 0] is the first child of the root's second child.
   */
  readonly path: readonly number[];
  readonly edit: EditFilter;
}

const conjunctions = ['and', 'or', 'not'] as const;

/** Whether all, any or none of a group's children must hold. */
export function ConjunctionSelect({ path, value, edit }: FilterPosition & { readonly value: FilterGroup['node'] }) {
  // Picking a conjunction replaces the group's kind and keeps its children. The check for a leaf
  // is there because `edit` hands over a node of either kind, and a leaf has no conjunction to
  // change.
  return (
    <SelectSetting
      label="Match"
      title="How the rows below combine"
      value={value}
      options={conjunctions.map((id) => ({ id, label: groupLabels[id] }))}
      onPick={(node) => edit(path, (group) => (group.node === 'leaf' ? group : { ...group, node }))}
    />
  );
}

interface FilterGroupEditorProps extends FilterPosition, FilterProperties {
  readonly group: FilterGroup;
  readonly empty: string;
}

/**
 * The source is left empty, so a text that described the condition before a change doesn't stay
 * beside the new leaf.
 */
const builtLeaf = (leaf: FilterLeaf): FilterNode => ({ node: 'leaf', source: '', leaf });

/** The children of a group, and the buttons that add to them. */
export function FilterGroupEditor({ group, path, empty, edit, ...properties }: FilterGroupEditorProps) {
  // A new child goes to the end, which leaves the indices in the paths of its siblings as they
  // are.
  const append = (child: FilterNode) => edit(path, () => ({ ...group, children: [...group.children, child] }));
  const addFilter = () => {
    // Without a property to choose, the button does nothing. Otherwise the new condition starts
    // with the first property, "eq" and one blank value, and `coerceLeaf` gets that property's
    // type to fit it.
    const [first] = properties.choices;
    if (first) append(builtLeaf(coerceLeaf({ property: first.id, op: 'eq', values: [''] }, first.id, first.type)));
  };
  return (
    <>
      {group.children.length === 0 && <p class="orvu-base-hint">{empty}</p>}
      {group.children.map((node, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a filter is known by its place alone
        <FilterChild key={index} node={node} path={[...path, index]} edit={edit} {...properties} />
      ))}
      <div class="orvu-base-line mod-wrap">
        <TextButton icon="plus" label="Add filter" mods="mod-ghost" onClick={addFilter} />
        <TextButton
          icon="plus"
          label="Add filter group"
          mods="mod-ghost"
          onClick={() => append({ node: 'and', children: [] })}
        />
      </div>
    </>
  );
}

/**
 * Draws a child in one of three forms: a nested group, a condition with fields, or an expression
 * that has source text alone.
 */
function FilterChild({
  node,
  path,
  edit,
  ...properties
}: FilterPosition & FilterProperties & { readonly node: FilterNode }) {
  const label = node.node === 'leaf' ? 'Remove this filter' : 'Remove this group';
  // Null takes the node out of its parent, and later siblings move up: once child 1 is removed,
  // the former child 2 is drawn with path 1.
  const remove = <IconButton icon="trash-2" label={label} onClick={() => edit(path, () => null)} />;
  if (node.node !== 'leaf') {
    return (
      <div class="orvu-base-nested">
        <div class="orvu-base-line">
          <ConjunctionSelect path={path} value={node.node} edit={edit} />
          <span class="orvu-base-line-main">of these</span>
          {remove}
        </div>
        <FilterGroupEditor
          group={node}
          path={path}
          empty="Empty. An empty group is dropped on Apply."
          edit={edit}
          {...properties}
        />
      </div>
    );
  }
  if (node.leaf) {
    return (
      <ConditionRow
        leaf={node.leaf}
        onChange={(leaf) => edit(path, () => builtLeaf(leaf))}
        remove={remove}
        {...properties}
      />
    );
  }
  // There is no parsed condition here to fill the fields with, so the expression is shown as it is
  // written and can only be removed from this row.
  return (
    <div class="orvu-base-line">
      <code class="orvu-base-line-main" title={`Written by hand: ${node.source}`}>
        {node.source}
      </code>
      {remove}
    </div>
  );
}
