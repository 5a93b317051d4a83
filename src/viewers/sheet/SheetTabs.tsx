import type { SheetTab } from '../../bridge/records/sheets';
import { Icon } from '../../shared/icons/Icon';

interface SheetTabsProps {
  readonly tabs: readonly SheetTab[];
  readonly current: SheetTab;
  readonly onChoose: (tab: SheetTab) => void;
}

/** The worksheets of a book, each with the number of its rows. */
export function SheetTabs({ tabs, current, onChoose }: SheetTabsProps) {
  return (
    <div class="orvu-base-bar orvu-sheet-tabs" role="tablist">
      {tabs.map((tab) => (
        <button
          key={tab.name}
          type="button"
          class="orvu-base-tab"
          role="tab"
          aria-selected={tab === current}
          onClick={() => onChoose(tab)}
        >
          <Icon name="sheet" size={14} />
          <span dir="auto">{tab.name}</span>
          <span class="orvu-base-count">{tab.usedRow + 1}</span>
        </button>
      ))}
    </div>
  );
}
