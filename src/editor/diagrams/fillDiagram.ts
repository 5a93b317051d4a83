import { errorText } from '../../bridge/hostErrors';
import { BoundedCache } from '../../shared/boundedCache';
import { showHtml } from '../../shared/html/HtmlContent';
import { diagramHtml, isDrawn, keepDiagram } from './keptDiagrams';

/** What was wrong with sources lately. It stays in sight while they are tried again. */
const mistakes = new BoundedCache<string, string>(32);

/** Puts the drawing into an `orvu-diagram` element that the host had none for, or tells there what is wrong. */
export function fillDiagram(diagram: Element, source: string): void {
  // Until there is a drawing this is a text, which a screen reader would pass over as a picture.
  diagram.setAttribute('role', 'group');
  // A long line of it scrolls, also by keys.
  diagram.querySelector('pre')?.setAttribute('tabindex', '0');
  const known = mistakes.get(source);
  if (known !== undefined) tellMistake(diagram, known);
  void fillOnceDrawn(new WeakRef(diagram), source);
}

/** A drawing may take seconds: a screen that is left meanwhile isn't kept for it. */
async function fillOnceDrawn(diagram: WeakRef<Element>, source: string): Promise<void> {
  try {
    if (!isDrawn(source)) await keepDiagram(source);
    mistakes.delete(source);
    const drawn = document.createElement('div');
    showHtml(drawn, diagramHtml(source));
    diagram.deref()?.replaceWith(...drawn.childNodes);
  } catch (error) {
    mistakes.set(source, errorText(error));
    tellMistake(diagram.deref(), errorText(error));
  }
}

/** Does so for all that a rendered note lacks. */
export function fillDiagrams(note: Element): void {
  for (const diagram of note.querySelectorAll('.orvu-diagram[data-state="unrendered"]')) {
    fillDiagram(diagram, diagram.querySelector('.orvu-diagram-src > pre')?.textContent ?? '');
  }
}

function tellMistake(diagram: Element | undefined, text: string): void {
  diagram?.setAttribute('data-state', 'failed');
  diagram?.setAttribute('data-error', text);
}
