import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { errorText, frontmatterErrorReason, withoutKinds } from '../../bridge/hostErrors';
import type { PropertyValue } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import { movedPath } from '../../shared/pathParts';
import { toast } from '../../shared/toast/toast';
import { ensureFileExists } from '../../state/files/createFiles';
import { onPathMoved } from '../../state/files/pathMoves';
import { setNoteProperty } from '../../state/tasks/taskStatus';
import { readonlyProperties } from '../../state/vault/propertyTypes';
import { vaultSchema } from '../../state/vault/vaultSchema';
import { bringBack, changeNote } from './changeNote';

/** How the last write went; empty when well. */
interface Outcome {
  /** Why the host can't edit this block key by key. */
  readonly unsupported?: string;
  readonly message?: string;
}

/**
 * Sets and removes the properties of a note. Only a note that `isUnwritten` is made for its first property: one that
 * was moved or deleted meanwhile must not come back.
 */
export function usePropertyWrites(path: string, isUnwritten: boolean) {
  // A new object each time, so that after a refusal boxes and choices show again what the file holds.
  const [outcome, setOutcome] = useState<Outcome>({});
  // A field that is still typed in hands its text over when the panel goes, as it does when another device renames the note.
  const place = useRef(path);
  useLayoutEffect(() => {
    place.current = path;
    return onPathMoved((from, to) => {
      place.current = movedPath(place.current, from, to);
    });
  }, [path]);
  const attempt = (key: string, write: () => void): Outcome => {
    try {
      if (readonlyProperties(vaultSchema()).has(key)) {
        return { message: `${key} is read-only: it is written by an external tool` };
      }
      changeNote(place.current, write);
      return {};
    } catch (error) {
      const text = errorText(error);
      return text.startsWith('ORVU_FM_UNSUPPORTED')
        ? { unsupported: frontmatterErrorReason(text) }
        : { message: withoutKinds(text) };
    }
  };
  return {
    ...outcome,
    /** Answers whether it was written. */
    set(key: string, value: PropertyValue): boolean {
      const write = () => {
        if (isUnwritten) ensureFileExists(place.current);
        setNoteProperty(place.current, key, value);
      };
      const outcome = attempt(key, write);
      setOutcome(outcome);
      return !outcome.message && !outcome.unsupported;
    },
    remove(key: string) {
      let before = '';
      const outcome = attempt(key, () => {
        before = vaultStore().readText(path);
        vaultStore().propRemove(path, key);
      });
      setOutcome(outcome);
      if (outcome.message || outcome.unsupported) return;
      const after = vaultStore().readText(path);
      toast(`Removed ${key}`, { label: 'Undo', run: () => bringBack(path, before, after) });
    },
    forget: () => setOutcome({}),
  };
}
