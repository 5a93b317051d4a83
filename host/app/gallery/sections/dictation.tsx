/*
 * Shows the dictation parts together: a setup switch with live state, and a still page with two
 * history entries and a provider key field. The entries are fixed records, one inserted into an
 * app and one still pending, and the switch has no influence on them.
 */
import { useState } from 'preact/hooks';
import type { DictationEntry } from '../../../../src/bridge/records/voice';
import { HistoryItem } from '../../../../src/voice/history/HistoryPage';
import { SetupToggle } from '../../../../src/voice/setup/laterSteps';
import { ProviderKeyField } from '../../../../src/voice/setup/ProviderKeyField';
import { StillScreen } from '../samples';
import type { GallerySection } from '../section';

const text = 'The roofer comes at two. Could you let him into the yard?';
/**
 * The numbers fit the text, which has 12 words; 6200 ms is 6.2 seconds of speech. With raw equal
 * to text, the entry is one that tidying left unchanged. The fixed time keeps it the same on each
 * load.
 */
const said: DictationEntry = {
  id: 'said',
  at: 1_792_000_000_000,
  text,
  raw: text,
  words: 12,
  ms: 6200,
  app: 'Messages',
  inserted: true,
  audio: false,
  pending: false,
};
/**
 * The spread comes first, so the fields after it win. Time, text and raw stay those of the first
 * entry, while words drops to 0 and the length grows to 125,000 ms, or 2 minutes 5 seconds.
 */
const offline: DictationEntry = {
  ...said,
  id: 'offline',
  words: 0,
  ms: 125_000,
  app: null,
  inserted: false,
  audio: true,
  pending: true,
};

function Dictation() {
  const [isTidy, setTidy] = useState(true);
  return (
    <>
      <SetupToggle
        label="Tidy what I say"
        hint="Removes ums, applies corrections, formats lists."
        checked={isTidy}
        onChange={setTidy}
      />
      <StillScreen height={300}>
        <div class="orvu-voice-page">
          <ul class="orvu-voice-list">
            <HistoryItem entry={said} />
            <HistoryItem entry={offline} />
          </ul>
          <ProviderKeyField provider="groq" label="Groq" />
        </div>
      </StillScreen>
    </>
  );
}

export const dictationSections: readonly GallerySection[] = [{ title: 'Dictation', Samples: Dictation }];
