import { useState } from 'preact/hooks';
import { Icon } from '../../src/shared/icons/Icon';
import { tabs } from './tabs';

const rememberedTab = 'orvu-app-tab';

/** What lies under everything that is opened: the chosen tab, and the bar of all of them. */
export function Home() {
  const [chosen, setChosen] = useState(() => sessionStorage.getItem(rememberedTab));
  const shown = tabs.find(({ label }) => label === chosen) ?? tabs[0];
  const choose = (label: string) => {
    sessionStorage.setItem(rememberedTab, label);
    setChosen(label);
  };
  return (
    <div class="phone-home">
      {shown && <shown.Pane key={shown.label} />}
      <nav class="phone-tabs" aria-label="Areas">
        {tabs.map((tab) => (
          <button key={tab.label} type="button" aria-current={tab === shown} onClick={() => choose(tab.label)}>
            <Icon name={tab.icon} size={22} />
            {tab.label}
          </button>
        ))}
      </nav>
    </div>
  );
}
