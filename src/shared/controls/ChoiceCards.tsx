import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';

interface ChoiceCardsProps<Id extends string> {
  readonly value: Id;
  readonly options: readonly { readonly id: Id; readonly label: string; readonly preview: () => ComponentChildren }[];
  readonly onPick: (id: Id) => void;
  readonly label: string;
}

const keySteps: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };

/** Cards that each show a small picture of a choice. Arrow keys move the choice, and the focus with it. */
export function ChoiceCards<Id extends string>({ value, options, onPick, label }: ChoiceCardsProps<Id>) {
  const group = useRef<HTMLDivElement>(null);
  const chosen = Math.max(
    options.findIndex((option) => option.id === value),
    0,
  );

  const moveChoice = (event: KeyboardEvent) => {
    const step = Object.hasOwn(keySteps, event.key) ? keySteps[event.key] : undefined;
    const next = step && options.at((chosen + step) % options.length);
    if (!next) return;
    event.preventDefault();
    onPick(next.id);
    requestAnimationFrame(() => group.current?.querySelector<HTMLElement>('[aria-checked="true"]')?.focus());
  };

  return (
    <div ref={group} class="orvu-choice-cards" role="radiogroup" aria-label={label} onKeyDown={moveChoice}>
      {options.map((option, index) => (
        // biome-ignore lint/a11y/useSemanticElements: an input can't hold the picture
        <button
          key={option.id}
          type="button"
          role="radio"
          aria-checked={index === chosen}
          tabIndex={index === chosen ? 0 : -1}
          class={index === chosen ? 'orvu-choice-card is-selected' : 'orvu-choice-card'}
          onClick={() => onPick(option.id)}
        >
          <span class="orvu-choice-card-preview" aria-hidden="true">
            {option.preview()}
          </span>
          <span class="orvu-choice-card-label">{option.label}</span>
        </button>
      ))}
    </div>
  );
}
