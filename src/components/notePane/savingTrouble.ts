/** Why a text is not on the disk, and where it is meanwhile. */
export interface SavingTrouble {
  /** In the host's words. */
  readonly reason: string;
  /** The file that holds the text until then. Null: it is nowhere but on the page. */
  readonly copy: string | null;
}

/**
 * Reads what the vault's error says of saving a file; null when it is about something else. A text that went into a copy
 * is told without the reason, which came right before.
 */
export function savingTrouble(error: string, path: string, before: SavingTrouble | null): SavingTrouble | null {
  if (!error.startsWith(path)) return null;
  const told = error.slice(path.length);
  const [, copy] = /^ could not be saved; your version is in (.+)$/s.exec(told) ?? [];
  if (copy) return { reason: before?.reason ?? 'it could not be saved', copy };
  const [, failure] = /^ could not be saved \((.+)\) and no sidecar could be written /s.exec(told) ?? [];
  if (failure) return { reason: failure, copy: null };
  if (told.startsWith(' was deleted ')) return { reason: 'the file was deleted outside the app', copy: null };
  const [, reason] = /^: (?:cannot reconcile external change: )?(.+)$/s.exec(told) ?? [];
  return reason ? { reason, copy: null } : null;
}
