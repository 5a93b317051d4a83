/*
 * Edits one tree of filters in two modes that work on the same group. The builder sends its edits
 * through `editFilterAt`, the text area sends its lines through `applyLeafLines`, and both end in
 * `onChange` with the group that results. The parent owns that group and passes it back in; the
 * state kept here is the text being typed.
 */
import { useState } from 'preact/hooks';
import { IconButton } from '../../shared/controls/IconButton';
import type { FilterProperties } from './ConditionRow';
import { ConjunctionSelect, type EditFilter, FilterGroupEditor } from './FilterGroupEditor';
import { applyLeafLines, leafLines } from './filterLines';
import { groupLabels } from './filterOperators';
import { editFilterAt, type FilterGroup } from './filterTree';

interface FilterSectionProps extends FilterProperties {
  readonly title: string;
  /** Said while there is no filter. */
  readonly empty: string;
  readonly group: FilterGroup;
  readonly onChange: (group: FilterGroup) => void;
}

function textModeNote({ node, children }: FilterGroup): string {
  // Counts the direct children that are groups, as they have no line in the text. A group inside
  // one of them isn't counted: two groups, one of which holds a third, give 2.
  const nested = children.filter((child) => child.node !== 'leaf').length;
  const note = `One expression per line, combined with “${groupLabels[node]}”.`;
  if (nested === 0) return note;
  return nested === 1
    ? `${note} 1 nested group is kept; edit it in the builder.`
    : `${note} ${nested} nested groups are kept; edit them in the builder.`;
}

/** One tree of filters, as rows of conditions or as lines of text. */
export function FilterSection({ title, group, onChange, ...builder }: FilterSectionProps) {
  // Null means the builder. An empty string is still text mode, so the checks compare with null.
  // The text is taken from the tree when the mode opens and not again during typing, so a
  // half-typed line stays as it was typed.
  const [text, setText] = useState<string | null>(null);
  const edit: EditFilter = (path, change) => onChange(editFilterAt(group, path, change));
  return (
    <section aria-label={title}>
      <div class="orvu-base-section">
        <h4>{title}</h4>
        <ConjunctionSelect path={[]} value={group.node} edit={edit} />
        <IconButton
          icon="code-xml"
          title={text === null ? 'Edit as expressions' : 'Back to the builder'}
          label={`Edit ${title} as expressions`}
          pressed={text !== null}
          onClick={() => setText(text === null ? leafLines(group) : null)}
        />
      </div>
      {text === null ? (
        <FilterGroupEditor group={group} path={[]} edit={edit} {...builder} />
      ) : (
        <>
          <textarea
            class="orvu-textarea orvu-base-code"
            aria-label={`${title}, one expression per line`}
            placeholder={'note.status == "todo"\nfile.hasLink(this.file)'}
            spellcheck={false}
            autocapitalize="off"
            rows={Math.max(3, text.split('\n').length + 1)}
            value={text}
            onInput={({ currentTarget: { value } }) => {
              // The tree follows the text at every input, so going back to the builder just drops
              // the string and needs no step that saves it.
              setText(value);
              onChange(applyLeafLines(group, value));
            }}
          />
          <p class="orvu-base-hint">{textModeNote(group)}</p>
        </>
      )}
    </section>
  );
}
