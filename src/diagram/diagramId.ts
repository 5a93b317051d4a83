import { fnv1a } from '../shared/text/textHues';
import type { DiagramTheme } from './palette';

/** Begins every id inside a drawing, so that drawings of other sources and themes can stand on the same page. */
export function diagramId(source: string, theme: DiagramTheme): string {
  return `orvu-d-${fnv1a(source).toString(16).padStart(8, '0')}-${theme}`;
}
