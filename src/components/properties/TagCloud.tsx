/*
 * Draws a note's tags under a heading with their count, as chips that hand `tag:` and the tag's
 * text to the search.
 */
import { Icon } from '../../shared/icons/Icon';
import { openTarget } from '../../state/navigate';

/** All tags of a note, those in its text too. Each opens its search. */
export function TagCloud({ tags }: { readonly tags: readonly string[] }) {
  // Without tags the heading goes too, so no count of 0 is shown.
  if (tags.length === 0) return null;
  // Each tag is its own key, so the list must hold it once; a repeat would also raise the count.
  return (
    <div class="orvu-props-tags">
      <div class="orvu-panel-label">
        <span>Tags</span>
        <span class="orvu-tnum">{tags.length}</span>
      </div>
      <div class="orvu-tag-cloud">
        {tags.map((tag) => (
          <button
            key={tag}
            type="button"
            class="orvu-chip mod-plain"
            title={`Search tag:${tag}`}
            onClick={() => openTarget('search', `tag:${tag}`)}
          >
            <Icon name="hash" />
            {tag}
          </button>
        ))}
      </div>
    </div>
  );
}
