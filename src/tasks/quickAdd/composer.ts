/** The line for new tasks that is open on a screen. */
export interface Composer {
  /** The group that it stands in and whose value its tasks get; null for the one that stands over all of them. */
  readonly group: string | null;
  /** When somebody asked for it; 0 when it is open since it holds words that weren't entered. */
  readonly openedAt: number;
}

export interface ComposerProps {
  readonly composer: Composer | null;
  /** Opens the line for new tasks, in a group or over all of them. */
  readonly onCompose: (group: string | null) => void;
  readonly onClose: () => void;
}
