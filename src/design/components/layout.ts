import { knob, ready } from './runtime';

/** Attributes that authors write, each with the custom property that the style sheet reads. */
type Knobs = Readonly<Record<string, string>>;

/** The knob of stacks, rows and cards. */
export const gapKnob: Knobs = { gap: '--orvu-gap' };
/** The knobs of grids and galleries. */
export const gridKnobs: Knobs = { min: '--orvu-grid-min', gap: '--orvu-gap' };

/** Brings the custom properties of an element in line with its attributes. */
export function mirrorKnobs(element: HTMLElement, knobs: Knobs): void {
  for (const [attribute, property] of Object.entries(knobs)) knob(element, attribute, property);
}

/** A new class for a container that the style sheet lays out. The registry takes each class for one name only. */
export function layout(knobs: Knobs): CustomElementConstructor {
  return class OrvuLayout extends HTMLElement {
    static readonly observedAttributes = Object.keys(knobs);

    connectedCallback(): void {
      mirrorKnobs(this, knobs);
      ready(this);
    }

    attributeChangedCallback(): void {
      mirrorKnobs(this, knobs);
    }
  };
}
