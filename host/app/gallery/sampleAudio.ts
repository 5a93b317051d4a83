/**
 * Builds a mono WAV in memory, a 44-byte header and then one byte per sample, so the byte rate
 * equals the sample rate. `seconds` must come to a whole number of samples.
 */
const rate = 8000;

/** The address of a quiet sound, for samples that play one. */
export function sampleAudioUrl(seconds: number): string {
  const length = seconds * rate;
  const file = new DataView(new ArrayBuffer(44 + length));
  const text = (at: number, word: string) => {
    for (const [index, letter] of [...word].entries()) file.setUint8(at + index, letter.charCodeAt(0));
  };
  text(0, 'RIFF');
  file.setUint32(4, 36 + length, true);
  text(8, 'WAVEfmt ');
  file.setUint32(16, 16, true);
  file.setUint16(20, 1, true);
  file.setUint16(22, 1, true);
  file.setUint32(24, rate, true);
  file.setUint32(28, rate, true);
  file.setUint16(32, 1, true);
  file.setUint16(34, 8, true);
  text(36, 'data');
  file.setUint32(40, length, true);
  // Unsigned 8-bit sound rests at 128, so this wave stays between 124 and 132.
  for (let index = 0; index < length; index += 1) file.setUint8(44 + index, 128 + 4 * Math.sin(index / 8));
  return URL.createObjectURL(new Blob([file], { type: 'audio/wav' }));
}
