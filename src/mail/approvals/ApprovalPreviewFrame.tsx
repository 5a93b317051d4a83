/*
 * Shows a draft's HTML in a sandboxed frame that is cut off at a fixed height until the card
 * expands it. The measured height is kept here, and the parent learns only whether it exceeds that
 * limit.
 */
import { useMemo, useRef, useState } from 'preact/hooks';
import { mailFrameDocument } from '../body/mailFrameDocument';
import { mailFrameSandbox, useMailFrame } from '../body/useMailFrame';

interface ApprovalPreviewFrameProps {
  readonly html: string;
  readonly expanded: boolean;
  /** Whether the content is taller than what is shown of it unexpanded. */
  readonly onTall: (isTall: boolean) => void;
}

const foldedHeight = 320;

export function ApprovalPreviewFrame({ html, expanded, onTall }: ApprovalPreviewFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [height, setHeight] = useState<number | null>(null);
  const srcdoc = useMemo(() => mailFrameDocument(html), [html]);
  useMailFrame(frame, srcdoc, (measured) => {
    setHeight(measured);
    // Content of exactly 320 pixels isn't tall. At 900, the frame stays at 320 until `expanded`
    // makes it 900.
    onTall(measured > foldedHeight);
  });
  return (
    <iframe
      ref={frame}
      class="orvu-mail-frame orvu-mail-apr-frame"
      title="Email preview"
      sandbox={mailFrameSandbox}
      srcdoc={srcdoc}
      style={height === null ? {} : { height: `${expanded ? height : Math.min(height, foldedHeight)}px` }}
    />
  );
}
