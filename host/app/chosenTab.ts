import { type ReadonlySignal, signal } from '@preact/signals';

const rememberedTab = 'orvu-app-tab';

const chosen = signal(sessionStorage.getItem(rememberedTab));

/** The label of the area that lies under everything; null is the first. */
export const chosenTab: ReadonlySignal<string | null> = chosen;

export function chooseTab(label: string): void {
  sessionStorage.setItem(rememberedTab, label);
  chosen.value = label;
}
