/*
 * Keeps the time of one recording as the sum of its finished stretches plus the one that runs, and
 * tells a callback about it. Each change of state goes through one private step, which banks the
 * time so far, switches the state and begins a new chain of ticks. While listening, the chain goes
 * on about once a second.
 */
import type { Recording, RecordingState, VoiceEvent } from '../../../src/bridge/records/voice';
import { schedule } from '../schedule';

/** The clock of a recording. No sound is taken. */
export class Recorder {
  /** The note of the recording under way. */
  path: string | null = null;
  #state: RecordingState = 'idle';
  #earlierMs = 0;
  #resumedAt = 0;
  /** Goes up with every change, which ends the ticks of the state before. */
  #changes = 0;

  constructor(
    private readonly what: 'meeting' | 'voicenote',
    private readonly tell: (event: VoiceEvent) => void,
  ) {}

  get recording(): Recording {
    const runningMs = this.#state === 'listening' ? Date.now() - this.#resumedAt : 0;
    return { state: this.#state, path: this.path, elapsedMs: this.#earlierMs + runningMs };
  }

  start(path: string): void {
    this.moveTo(path);
    this.#enter('listening');
  }

  moveTo(path: string): void {
    this.path = path;
    if (this.what === 'meeting') this.tell({ t: 'meeting-started', path });
  }

  pause(): void {
    if (this.#state === 'listening') this.#enter('paused');
  }

  resume(): void {
    if (this.#state === 'paused') this.#enter('listening');
  }

  stop(): void {
    this.path = null;
    this.#enter('idle');
  }

  #enter(state: RecordingState): void {
    // Has to come before the two lines below, because the getter still needs the old state and its
    // starting time to count the stretch that ends here.
    this.#earlierMs = state === 'idle' ? 0 : this.recording.elapsedMs;
    this.#resumedAt = Date.now();
    this.#state = state;
    this.#tick(++this.#changes);
  }

  #tick(change: number): void {
    if (change !== this.#changes) return;
    const { state, elapsedMs } = this.recording;
    this.tell({ t: 'state', what: this.what, state, elapsed_ms: elapsedMs });
    // Aims at the next full second, so delays don't add up: at 12 300 ms the next tick is due in
    // 700 ms.
    if (state === 'listening') schedule(1000 - (elapsedMs % 1000), () => this.#tick(change));
  }
}
