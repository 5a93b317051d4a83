import { useState } from 'preact/hooks';

const showAllCap = 100;

/** How many items each column of a board, or day of a calendar, shows. */
export function useShowAllCaps() {
  const [lifted, setLifted] = useState<ReadonlySet<string>>(new Set());
  return {
    capOf: (key: string) => (lifted.has(key) ? Number.POSITIVE_INFINITY : showAllCap),
    showAll: (key: string) => setLifted(new Set(lifted).add(key)),
  };
}

/** Stands behind the items of a capped list. */
export function ShowAllButton({ total, onClick }: { readonly total: number; readonly onClick: () => void }) {
  return (
    <button type="button" class="orvu-base-more" onClick={onClick}>
      {`Show all ${total}`}
    </button>
  );
}
