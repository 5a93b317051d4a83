import type { EditorView } from '@codemirror/view';
import { formatClock } from '../../shared/dates/clockTexts';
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
    media.addEventListener('loadedmetadata', () => view.requestMeasure());
    media.addEventListener('error', () => showMissing(box, `${kind} not found`, this.name, view));
    media.src = this.src;
  }
}

export class VideoWidget extends MediaWidget {
  toDOM(view: EditorView): HTMLElement {
    const box = document.createElement('div');
    box.className = `${widgetClass.img} is-block`;
    const video = document.createElement('video');
    video.className = embedClass.asset;
    video.controls = true;
    video.playsInline = true;
    video.setAttribute('aria-label', this.name);
    this.load(video, box, 'video', view);
    box.append(video);
    return box;
  }
}

/** A recording with a small player. */
export class AudioWidget extends MediaWidget {
  toDOM(view: EditorView): HTMLElement {
    const box = make('div', {
      className: `${widgetClass.img} is-block orvu-voice-embed`,
      role: 'group',
      ariaLabel: this.name,
    });
    const audio = make('audio', {});
    const play = make('button', {
      className: 'orvu-btn mod-icon mod-ghost mod-sm orvu-voice-embed-play',
      type: 'button',
    });
    const time = make('span', { className: 'orvu-voice-embed-time orvu-tnum', textContent: '0:00' });
    const scrub = make('input', {
      className: 'orvu-range orvu-voice-embed-scrub',
      ariaLabel: 'Position',
      type: 'range',
    });
    const name = make('span', { className: 'orvu-voice-embed-name', dir: 'auto', textContent: this.name });
    Object.assign(scrub, { min: '0', max: '0', step: '0.1', value: '0' });

    const refreshButton = () => {
      play.textContent = audio.paused ? '▶' : '❚❚';
      play.ariaLabel = audio.paused ? `Play ${this.name}` : 'Pause';
      play.classList.toggle('is-playing', !audio.paused);
    };
    const refresh = () => {
      refreshButton();
      time.textContent = `${formatClock(audio.currentTime)} / ${formatClock(audio.duration)}`;
      scrub.value = `${audio.currentTime}`;
      scrub.ariaValueText = time.textContent;
      scrub.style.setProperty('--orvu-range-fill', `${Number(scrub.value) / Number(scrub.max) || 0}`);
    };
    refreshButton();
    audio.onloadedmetadata = () => {
      scrub.max = `${Number.isFinite(audio.duration) ? audio.duration : 0}`;
      refresh();
    };
    audio.ontimeupdate = refresh;
    audio.onplay = refresh;
    audio.onpause = refresh;
    play.onclick = () => {
      // A recording that can't be played says so through its error.
      if (audio.paused) audio.play().catch(() => {});
      else audio.pause();
    };
    scrub.oninput = () => {
      audio.currentTime = scrub.valueAsNumber;
    };
    this.load(audio, box, 'audio', view);
    box.append(audio, play, time, scrub, name);
    return box;
  }
}

function make<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]>,
): HTMLElementTagNameMap[Tag] {
  return Object.assign(document.createElement(tag), properties);
}
