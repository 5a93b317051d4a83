import { useLayoutEffect, useMemo, useRef } from 'preact/hooks';
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { fillDiagrams } from '../../editor/diagrams/fillDiagram';
import type { CleanHtml } from '../../shared/html/cleanHtml';
import { showHtml } from '../../shared/html/HtmlContent';
import { text } from '../../shared/recordRules';
import { onCardLinkClick } from '../cardLinks';
import { renderCardText } from './renderCardText';

interface TextCardBodyProps {
  readonly node: CanvasNodeRecord;
  /** Of the board. */
  readonly path: string;
  /** The text is rendered again when this changes. */
  readonly revision: number;
}

/** Rendered Markdown on a card: it scrolls, and its links open. */
export function CardHtml({ html }: { readonly html: CleanHtml }) {
  const body = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!body.current) return;
    showHtml(body.current, html);
    fillDiagrams(body.current);
  }, [html]);
  return (
    // biome-ignore lint/a11y: it only gathers the clicks on the text's links
    <div ref={body} class="orvu-canvas-card-body orvu-note" data-canvas-scroll="true" onClick={onCardLinkClick} />
  );
}

/** The text of a text card. */
export function TextCardBody({ node, path, revision }: TextCardBodyProps) {
  const markdown = text(node.text, '');
  // biome-ignore lint/correctness/useExhaustiveDependencies: the revision stands for what the text links to
  const html = useMemo(() => renderCardText(markdown, path), [markdown, path, revision]);
  return <CardHtml html={html} />;
}
