/*
 * Draws video and audio embeds with the browser's own media elements. A widget builds its box
 * first and then passes element and box to the shared loading step, which starts the fetch. For
 * recordings, the audio element holds all playback state: button, clock and slider redraw from its
 * events and act on it directly, without knowing of each other.
 */
import type { EditorView } from '@codemirror/view';
import { formatClock } from '../../shared/dates/clockTexts';
import { newElement } from '../../shared/html/newElement';
import { embedClass, widgetClass } from '../preview/previewClasses';
import { showMissing } from './EmbedNoticeWidget';
import { SourceWidget } from './SourceWidget';

abstract class MediaWidget extends SourceWidget {
  constructor(
    protected readonly src: string,
    protected readonly name: string,
  ) {
    super([src, name]);
  }

  /** The player has its own use for taps and keys. */
  override ignoreEvent(): boolean {
    return true;
  }

  protected load(media: HTMLMediaElement, box: HTMLElement, kind: string, view: EditorView): void {
    media.preload = 'metadata';
    // The size of a video is unknown until its metadata is in, so the editor has to measure its
    // lines again then.
    media.addEventListener('loadedmetadata', () => view.requestMeasure());
    media.addEventListener('error', () => showMissing(box, `${kind} not found`, this.name, view));
    // Set last, so that both listeners and the preload hint are in place before loading starts.
    media.src = this.src;
  }
}

export class VideoWidget extends MediaWidget {
  toDOM(view: EditorView): HTMLElement {
    const video = newElement('video', {
      className: embedClass.asset,
      controls: true,
      playsInline: true,
      ariaLabel: this.name,
    });
    const box = newElement('div', { className: `${widgetClass.img} is-block` }, video);
    this.load(video, box, 'video', view);
    return box;
  }
}

/** A recording with a small player. */
export class AudioWidget extends MediaWidget {
  toDOM(view: EditorView): HTMLElement {
    const { name } = this;
    const className = `${widgetClass.img} is-block orvu-voice-embed`;
    const box = newElement('div', { className, role: 'group', ariaLabel: name });
    // Without the controls attribute a browser shows nothing for an audio element, so the parts
    // beside it are the whole player.
    const audio = newElement('audio', {});
    box.append(audio, playButton(audio, name), positionText(audio), positionSlider(audio));
    box.append(newElement('span', { className: 'orvu-voice-embed-name', dir: 'auto', textContent: name }));
    this.load(audio, box, 'audio', view);
    return box;
  }
}

function playButton(audio: HTMLAudioElement, name: string): HTMLElement {
  const className = 'orvu-btn mod-icon mod-ghost mod-sm orvu-voice-embed-play';
  const button = newElement('button', { className, type: 'button' });
  // Reads the state from the element, not from the click, so the button also turns back when the
  // recording ends by itself.
  const refresh = () => {
    const { paused } = audio;
    button.textContent = paused ? '▶' : '❚❚';
    button.ariaLabel = paused ? `Play ${name}` : 'Pause';
    button.classList.toggle('is-playing', !paused);
  };
  refresh();
  audio.addEventListener('play', refresh);
  audio.addEventListener('pause', refresh);
  button.onclick = () => {
    // A recording that can't be played says so by its error.
    if (audio.paused) audio.play().catch(() => {});
    else audio.pause();
  };
  return button;
}

const clockOf = ({ currentTime, duration }: HTMLAudioElement) =>
  `${formatClock(currentTime)} / ${formatClock(duration)}`;

function positionText(audio: HTMLAudioElement): HTMLElement {
  const time = newElement('span', { className: 'orvu-voice-embed-time orvu-tnum', textContent: '0:00' });
  onPosition(audio, () => {
    time.textContent = clockOf(audio);
  });
  return time;
}

function positionSlider(audio: HTMLAudioElement): HTMLElement {
  const className = 'orvu-range orvu-voice-embed-scrub';
  const slider = newElement('input', { className, type: 'range', ariaLabel: 'Position' });
  Object.assign(slider, { min: '0', max: '0', step: '0.1', value: '0' });
  onPosition(audio, () => {
    const { currentTime, duration } = audio;
    // The duration is NaN before the metadata is in and Infinity for an endless stream. Both
    // become 0, which leaves nothing to drag.
    const end = Number.isFinite(duration) ? duration : 0;
    // Goes before the value, since a range input clamps its value to the maximum: 30 set while
    // that is still 0 would end up as 0.
    slider.max = `${end}`;
    slider.value = `${currentTime}`;
    slider.ariaValueText = clockOf(audio);
    // The played share: 30 of 120 seconds gives 0.25. An end of 0 gives 0 and skips the division.
    slider.style.setProperty('--orvu-range-fill', `${end && currentTime / end}`);
  });
  // Seeking fires timeupdate, which redraws clock and fill. Setting the value from code fires no
  // input event, so the two don't loop.
  slider.oninput = () => {
    audio.currentTime = slider.valueAsNumber;
  };
  return slider;
}

function onPosition(audio: HTMLAudioElement, refresh: () => void): void {
  for (const event of ['loadedmetadata', 'durationchange', 'timeupdate']) audio.addEventListener(event, refresh);
}
