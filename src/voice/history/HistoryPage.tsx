/*
 * Lists past dictations by day, and lets the user search, play, copy and delete them. Entries,
 * search text and error come from the signals of `historyStore`: the page asks for a load when it
 * mounts, the search field asks again at each input, and the page is drawn from whatever the
 * signals then hold. Playback is kept apart from that, in the state of the single play button,
 * whose effect starts a recording and stops it again.
 */
import { useEffect, useState } from 'preact/hooks';
import type { DictationEntry } from '../../bridge/records/voice';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { FilterField } from '../../shared/controls/FilterField';
import { IconButton } from '../../shared/controls/IconButton';
import { copyToClipboard } from '../../shared/copyToClipboard';
import { timeOfDay } from '../../shared/dates/dateFormatter';
import { localDateTime } from '../../shared/dates/days';
import { openMenu } from '../../shared/menu/menuState';
import { ignoreSecondTap } from '../../shared/secondTap';
import { pluralize } from '../../shared/text/countTexts';
import { toast, toastError } from '../../shared/toast/toast';
import { today } from '../../state/today';
import { voiceDevice } from '../engine/voiceState';
import { VoicePageFrame } from '../VoicePageFrame';
import { formatClipLength, groupHistoryByDay } from './historyFigures';
import { deleteHistoryEntry, historyAudioUrl, historyStore, loadHistory } from './historyStore';
import { historyItemMenu } from './retranscribeEntry';

const pendingText = "Not transcribed yet — you were offline. Transcribe it again when you're back.";

/** Plays an entry's recording, and answers what stops it, also while it is still being fetched. */
function playRecording(id: string, onStart: () => void, onEnd: () => void): () => void {
  const audio = new Audio();
  let isStopped = false;
  audio.addEventListener('ended', onEnd);
  const playing = historyAudioUrl(id).then(async (url) => {
    // Stopped during the fetch: nothing may start any more, but the URL is still passed on, so
    // that the stop function below can revoke it.
    if (isStopped) return url;
    if (url === null) {
      onEnd();
      return null;
    }
    audio.src = url;
    onStart();
    // Pausing makes a `play()` that is still pending reject. After a stop that is expected and
    // must not report an end; any other rejection puts the button back to idle.
    audio.play().catch(() => isStopped || onEnd());
    return url;
  });
  playing.catch(onEnd);
  return () => {
    isStopped = true;
    audio.pause();
    // Waits for the fetch, so a URL that arrives only after the stop is released too. Otherwise
    // its blob would stay in memory as long as the page.
    playing.then((url) => url && URL.revokeObjectURL(url)).catch(() => {});
  };
}

function PlayButton({ id }: { readonly id: string }) {
  const [state, setState] = useState<'idle' | 'fetching' | 'playing'>('idle');
  // The effect depends on this flag and not on `state`: going from fetching to playing would
  // otherwise run its cleanup and stop the recording that has just begun. When a recording ends by
  // itself, the state becomes idle, the flag turns false, and the same cleanup revokes the URL.
  const isWanted = state !== 'idle';
  useEffect(() => {
    if (!isWanted) return undefined;
    return playRecording(
      id,
      () => setState('playing'),
      () => setState('idle'),
    );
  }, [id, isWanted]);
  // The play button stays during the fetch; pressing it again sets the same state, so no second
  // fetch starts.
  return state === 'playing' ? (
    <IconButton icon="square" size={13} label="Stop" onClick={() => setState('idle')} />
  ) : (
    <IconButton icon="play" size={13} label="Play" onClick={() => setState('fetching')} />
  );
}

/** One dictation, with what can be done to it. */
export function HistoryItem({ entry }: { readonly entry: DictationEntry }) {
  const { id, text, pending, app, at, ms, words, inserted, audio } = entry;
  const remove = () => {
    // The next entry comes up under the finger.
    ignoreSecondTap();
    // The toast keeps the text in its closure, so it can be copied after the entry is gone. An
    // entry with empty text goes without a toast.
    deleteHistoryEntry(id).then(
      // The engine gives nothing back, but the words needn't be lost.
      () => text && toast('Deleted', { label: 'Copy the text', run: () => void copyToClipboard(text) }),
      () => toastError("Couldn't delete it"),
    );
  };
  // Playing and the menu are offered only where the entry has audio; copying and deleting are
  // always there.
  return (
    <li class={pending ? 'orvu-voice-item is-pending' : 'orvu-voice-item'}>
      <p class="orvu-voice-item-text" dir="auto">
        {pending ? pendingText : text}
      </p>
      <div class="orvu-voice-item-meta">
        <span>{app || 'orvu'}</span>
        <span>{timeOfDay(at)}</span>
        <span>{formatClipLength(ms)}</span>
        <span>{pluralize(words, 'word')}</span>
        {!inserted && <span class="orvu-voice-tag orvu-badge">Not inserted</span>}
      </div>
      <div class="orvu-voice-item-actions">
        <IconButton icon="copy" size={13} label="Copy" onClick={() => copyToClipboard(text)} />
        {audio && <PlayButton id={id} />}
        {audio && (
          <IconButton
            icon="ellipsis"
            size={13}
            label="More"
            onClick={({ currentTarget }) => openMenu(currentTarget, historyItemMenu(id), { align: 'end' })}
          />
        )}
        <IconButton icon="trash-2" size={13} label="Delete" onClick={remove} />
      </div>
    </li>
  );
}

function HistorySearch() {
  const search = (text: string) => {
    // The search text is stored before the load is asked for, so that the load can already find
    // it.
    historyStore.historyQuery.value = text;
    void loadHistory();
  };
  return <FilterField label="Search dictation" value={historyStore.historyQuery.value} onInput={search} />;
}

function NoHistory() {
  // Used only when the search text is blank; one of spaces alone counts as blank. Until the device
  // settings have loaded, the key's place in the sentence is empty.
  const invitation = `Nothing dictated yet — hold ${voiceDevice.value?.holdKey ?? ''} and speak in any app`;
  return (
    <NoticeBlock
      class="orvu-voice-empty"
      icon="history"
      title={historyStore.historyQuery.value.trim() ? 'Nothing matches.' : invitation}
    />
  );
}

/** What was dictated, by day. */
export function HistoryPage() {
  // `void` drops the promise, since an effect may return only a cleanup function or nothing.
  useEffect(() => void loadHistory(), []);
  const error = historyStore.historyError.value;
  // Reading `today` here draws the page anew when the day changes, so the groups are made against
  // the current day.
  const days = groupHistoryByDay(historyStore.historyEntries.value, localDateTime(today.value, '12:00'));
  // An empty list alone doesn't bring up the empty notice: `isAnswered` must be set as well. The
  // hint that history is off needs exactly 0, so settings that haven't loaded don't show it, and
  // entries can still be listed below it.
  return (
    <VoicePageFrame title="History" tools={<HistorySearch />}>
      {error && <p class="orvu-voice-ob-error">{error}</p>}
      {voiceDevice.value?.historyDays === 0 && (
        <p class="orvu-voice-note">History is off. Turn it on in Settings › Voice › Privacy.</p>
      )}
      {days.length === 0 && historyStore.isAnswered.value && <NoHistory />}
      {days.map(({ day, label, entries }) => (
        <section key={day}>
          <h3 class="orvu-voice-day">{label}</h3>
          <ul class="orvu-voice-list">
            {entries.map((entry) => (
              <HistoryItem key={entry.id} entry={entry} />
            ))}
          </ul>
        </section>
      ))}
    </VoicePageFrame>
  );
}
