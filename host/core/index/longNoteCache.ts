import { type NoteReading, readBlocks } from './noteBlocks';
import { type NoteText, readNoteText, textOf } from './noteText';
import { rereadBlocks } from './rereadBlocks';

/** In characters. Shorter notes are read whole in no time. */
const minLength = 50_000;
/** How many characters are kept, of all notes together. */
const characterLimit = 20_000_000;

/**
 * The long notes that were read last, kept so that their next versions are read many times faster: the page asks for them
 * after each save, and stands still until it has its answer.
 */
export class LongNoteCache {
  private readonly readings = new Map<string, NoteReading>();
  private size = 0;

  read(path: string, text: string): NoteText {
    const before = this.readings.get(path);
    this.drop(path);
    if (text.length < minLength) return readNoteText(text);
    const reading = before ? rereadBlocks(before, text) : readBlocks(text);
    this.readings.set(path, reading);
    this.size += text.length;
    for (const oldest of this.readings.keys()) {
      if (this.size <= characterLimit) break;
      this.drop(oldest);
    }
    return textOf(reading.blocks);
  }

  drop(path: string): void {
    this.size -= this.readings.get(path)?.text.length ?? 0;
    this.readings.delete(path);
  }
}
