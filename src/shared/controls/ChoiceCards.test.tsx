import { render } from 'preact';
import { useState } from 'preact/hooks';
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { ChoiceCards } from './ChoiceCards';

const options = ['Left', 'Middle', 'Right'].map((label) => ({ id: label.toLowerCase(), label, preview: () => label }));

function Cards({ initial }: { readonly initial: string }) {
  const [value, setValue] = useState(initial);
  return <ChoiceCards label="Side" value={value} options={options} onPick={setValue} />;
}

const chosenCard = () => document.querySelector('[aria-checked="true"]')?.textContent;

test.each([
  ['the next one', 'left', '{ArrowRight}', 'Middle'],
  ['the first after the last', 'right', '{ArrowDown}', 'Left'],
  ['the last before the first, which stands for an unknown choice', 'nowhere', '{ArrowLeft}', 'Right'],
])('an arrow key chooses %s and takes the focus along', async (_, initial, key, label) => {
  const place = document.createElement('div');
  document.body.replaceChildren(place);
  render(<Cards initial={initial} />, place);
  await userEvent.keyboard(`{Tab}${key}`);
  expect(chosenCard()).toContain(label);
  await expect.poll(() => document.activeElement?.textContent).toContain(label);
});
