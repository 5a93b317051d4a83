/*
 * Draws four figures from the dictation history. Mounting starts a load, and because the render
 * reads the history signal, the page is drawn again when the answer or a new dictation replaces
 * the entries. Until then it shows what the store holds, and an empty history gives zeros.
 */
import { useEffect } from 'preact/hooks';
import { VoicePageFrame } from '../VoicePageFrame';
import { dictationStats } from './historyFigures';
import { historyStore, loadHistory } from './historyStore';

/**
 * Takes whole minutes: 59 gives "59 min", 60 gives "1 h 0 min" and 135 gives "2 h 15 min".
 */
const hoursAndMinutes = (minutes: number) =>
  minutes < 60 ? `${minutes} min` : `${Math.floor(minutes / 60)} h ${minutes % 60} min`;

/** Four figures from the loaded history. */
export function InsightsPage() {
  useEffect(() => void loadHistory(), []);
  const { wordsThisWeek, wpm, minutesSaved, streak } = dictationStats(historyStore.historyEntries.value, Date.now());
  const figures = [
    [wordsThisWeek.toLocaleString(), 'Words this week'],
    [wpm, 'Words per minute'],
    [hoursAndMinutes(minutesSaved), 'Saved against typing'],
    [streak, streak === 1 ? 'Day streak' : 'Days in a row'],
  ] as const;
  return (
    <VoicePageFrame title="Insights">
      <div class="orvu-voice-stats">
        {figures.map(([figure, caption]) => (
          <div key={caption} class="orvu-voice-stat">
            <strong>{figure}</strong>
            <span>{caption}</span>
          </div>
        ))}
      </div>
      <p class="orvu-voice-note">Counted on this device from your dictation history.</p>
    </VoicePageFrame>
  );
}
