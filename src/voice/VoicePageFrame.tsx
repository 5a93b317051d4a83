import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';
import { loadVoiceSettings } from './engine/voiceSettings';

interface VoicePageFrameProps {
  readonly title: string;
  readonly tools?: ComponentChildren;
  readonly children: ComponentChildren;
}

/** What the pages of dictation share: a heading, perhaps tools beside it, and settings as the host has them now. */
export function VoicePageFrame({ title, tools, children }: VoicePageFrameProps) {
  // Without an answer, those known so far stay.
  useEffect(() => void loadVoiceSettings().catch(() => {}), []);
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
