import type { EditorView } from '@codemirror/view';
import { ownSelection } from '../../editor/text/showsSource';
import { titleField, titleRevision } from '../../editor/title/titleField';
import { Icon } from '../../shared/icons/Icon';

/** Stands for the properties of a note, which the text hides: they are read and written as its first lines. */
export function PropertiesLine({ view }: { readonly view: EditorView }) {
  titleRevision.value;
  const title = view.state.field(titleField, false);
  if (!title?.frontmatter) return null;
  const { frontmatter, revealed } = title;
  const toggle = () => {
    // Properties are shown while the caret is in them.
    const caret = revealed ? Math.min(frontmatter.to + 1, view.state.doc.length) : frontmatter.from + 1;
    view.dispatch({ selection: { anchor: caret }, annotations: ownSelection.of(true) });
  };
  return (
    <button type="button" class="orvu-props-line" aria-expanded={revealed} onClick={toggle}>
      <Icon name="chevron-right" />
      Properties
    </button>
  );
}
