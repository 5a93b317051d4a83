/**
 * Plays both channels of a recording on both sides: a call has the microphone on one and the others on the other. Null
 * in a web view without Web Audio, where the element plays by itself. The caller closes the context.
 */
export function monoMixGraph(audio: HTMLMediaElement): AudioContext | null {
  if (typeof AudioContext === 'undefined') return null;
  const context = new AudioContext();
  // A splitter fills up a mono source with silence, which would halve its loudness: make it stereo first.
  const stereo = new GainNode(context, { channelCount: 2, channelCountMode: 'explicit' });
  const splitter = context.createChannelSplitter(2);
  const merger = context.createChannelMerger(2);
  context.createMediaElementSource(audio).connect(stereo).connect(splitter);
  for (const channel of [0, 1]) {
    const half = new GainNode(context, { gain: 0.5 });
    splitter.connect(half, channel);
    half.connect(merger, 0, 0);
    half.connect(merger, 0, 1);
  }
  merger.connect(context.destination);
  return context;
}
