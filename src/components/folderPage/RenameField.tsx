import { useLayoutEffect, useRef } from 'preact/hooks';
import { isImeKey } from '../../shared/isImeKey';
import { baseName } from '../../shared/pathParts';
import { renamingPath } from '../../state/explorer/treeState';
import { isItemName, refuseName, renamePath, wouldHide } from '../../state/files/moveFiles';

/** The name of an item, to be changed in its row. `label` is what the row shows of it; the rest of the name stays. */
export function RenameField({ path, label }: { readonly path: string; readonly label: string }) {
  const field = useRef<HTMLInputElement>(null);
  useLayoutEffect(() => {
    field.current?.focus();
    field.current?.setSelectionRange(0, label.length);
  }, [label]);

  const finish = (keep: boolean) => {
    // The field loses the focus once more as it goes.
    if (renamingPath.peek() !== path) return;
    const typed = field.current?.value.trim() ?? '';
    renamingPath.value = null;
    if (!keep || typed === '' || typed === label) return;
    const extension = baseName(path).slice(label.length);
    if (wouldHide(path, typed) || !isItemName(typed)) refuseName(typed);
    else renamePath(path, typed.toLowerCase().endsWith(extension.toLowerCase()) ? typed : typed + extension);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (isImeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    finish(event.key === 'Enter');
  };

  return (
    <input
      ref={field}
      class="orvu-input orvu-rename-field"
      aria-label="Name"
      defaultValue={label}
      dir="auto"
      enterKeyHint="done"
      autocomplete="off"
      onKeyDown={onKeyDown}
      onBlur={() => finish(true)}
    />
  );
}
