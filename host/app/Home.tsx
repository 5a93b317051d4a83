import { Icon } from '../../src/shared/icons/Icon';
import { chooseTab, chosenTab } from './chosenTab';
import { tabs } from './tabs';

/** What lies under everything that is opened: the chosen tab, and the bar of all of them. */
export function Home() {
  const shown = tabs.find(({ label }) => label === chosenTab.value) ?? tabs[0];
  return (
    <div class="phone-home">
      {shown && <shown.Pane key={shown.label} />}
      <nav class="phone-tabs" aria-label="Areas">
        {tabs.map((tab) => (
          <button key={tab.label} type="button" aria-current={tab === shown} onClick={() => chooseTab(tab.label)}>
            <Icon name={tab.icon} size={22} />
            {tab.label}
          </button>
        ))}
      </nav>
    </div>
  );
}
