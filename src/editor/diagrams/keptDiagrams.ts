import { hostHtml } from '../../bridge/hostHtml';
import { vaultStore } from '../../bridge/vaultStore';
import { BoundedCache } from '../../shared/boundedCache';
import type { CleanHtml } from '../../shared/html/cleanHtml';
import { diagramRendered, renderDiagram } from './diagramClient';

/** Drawings that were shown lately: scrolling past one again asks the host for nothing. */
const shownDiagrams = new BoundedCache<string, CleanHtml>(32);

/** Looks into the first element only, whatever its other attributes hold. */
const isMissing = /^\s*<(?:[^>"]|"[^"]*")* data-state="unrendered"/;

/** The drawing that the host keeps for a source, or the source as long as there is none. */
export function diagramHtml(source: string): CleanHtml {
  const shown = shownDiagrams.get(source);
  if (shown !== undefined) return shown;
  const html = hostHtml(vaultStore().diagramHtml(source));
  if (!isMissing.test(html)) shownDiagrams.set(source, html);
  return html;
}

/** A rendered note may be older than the drawing. */
export function isDrawn(source: string): boolean {
  diagramHtml(source);
  return shownDiagrams.has(source);
}

const beingDrawn = new Map<string, Promise<void>>();

/** Draws a diagram and hands it to the host: once, however many ask for it at the same time. */
export function keepDiagram(source: string): Promise<void> {
  const running = beingDrawn.get(source);
  if (running) return running;
  const drawing = drawAndKeep(source).finally(() => beingDrawn.delete(source));
  beingDrawn.set(source, drawing);
  return drawing;
}

async function drawAndKeep(source: string): Promise<void> {
  const { light, dark, width, height } = await renderDiagram(source);
  vaultStore().diagramPut(source, light, dark, width, height);
  shownDiagrams.delete(source);
  // Whoever hears of a new drawing asks for it, and would have it drawn again and again.
  if (!isDrawn(source)) throw new Error('The drawing could not be kept');
  diagramRendered();
}

/** Draws diagrams ahead of time, one after the other. One that can't be drawn is left out. */
export async function renderDiagrams(sources: unknown): Promise<void> {
  if (!Array.isArray(sources)) throw new Error('orvuContent.renderDiagrams: expected a list of sources');
  for (const source of sources) {
    if (typeof source === 'string') await keepDiagram(source).catch(() => {});
  }
}
