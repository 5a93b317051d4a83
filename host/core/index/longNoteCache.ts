import { type FileReading, readFileBlocks } from './fileBlocks';
import { rereadBlocks } from './rereadBlocks';

/** In bytes. Shorter notes are read whole in no time. */
const minLength = 50_000;
/** How many bytes are kept, of all notes together. */
const byteLimit = 20_000_000;

/**
 * The long notes that were read last, kept so that their next versions are read many times faster: the page asks for them
 * after each save, and stands still until it has its answer.
 */
export class LongNoteCache {
  private readonly readings = new Map<string, FileReading>();
  private size = 0;

  /** Fails for bytes that are not UTF-8. */
  read(path: string, bytes: Uint8Array): FileReading {
    const before = this.readings.get(path);
    this.drop(path);
    if (bytes.length < minLength) return readFileBlocks(bytes);
    const reading = before ? rereadBlocks(before, bytes) : readFileBlocks(bytes);
    this.readings.set(path, reading);
    this.size += bytes.length;
    for (const oldest of this.readings.keys()) {
      if (this.size <= byteLimit) break;
      this.drop(oldest);
    }
    return reading;
  }

  drop(path: string): void {
    this.size -= this.readings.get(path)?.bytes.length ?? 0;
    this.readings.delete(path);
  }
}
