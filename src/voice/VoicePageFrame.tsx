import type { ComponentChildren } from 'preact';

interface VoicePageFrameProps {
  readonly title: string;
  readonly tools?: ComponentChildren;
  readonly children: ComponentChildren;
}

/** What the pages of dictation share: a heading, and perhaps tools beside it. */
export function VoicePageFrame({ title, tools, children }: VoicePageFrameProps) {
  return (
    <div class="orvu-voice-page">
      <div class="orvu-voice-page-head">
        <h2 class="orvu-page-title">{title}</h2>
        {tools}
      </div>
      {children}
    </div>
  );
}
