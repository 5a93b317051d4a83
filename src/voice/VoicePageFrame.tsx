import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';
import { NoticeBlock } from '../shared/blocks/NoticeBlock';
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

interface ElsewherePageProps {
  readonly title: string;
  readonly icon: string;
  /** What the page would show, as in "Snippets live", and the word for it in the next sentence. */
  readonly what: string;
  readonly it: string;
}

/** Stands for a page of the person's own settings while another vault holds them. */
export function ElsewherePage({ title, icon, what, it }: ElsewherePageProps) {
  const notice = { icon, title: `${what} in your Voice vault.`, body: `Open it to edit ${it}.` };
  return (
    <VoicePageFrame title={title}>
      <NoticeBlock class="orvu-voice-empty" {...notice} />
    </VoicePageFrame>
  );
}
