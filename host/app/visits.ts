import { randomId } from '../../src/shared/randomId';
import type { Visit } from './routes';

/** A place in the browser's own history, which keeps it over reloads. */
interface Entry {
  readonly id: string;
  /** How many steps lie behind it. */
  readonly depth: number;
  /** Null is the file list. */
  readonly visit: Visit | null;
}

/** What goes on at a place. */
export interface VisitScreen {
  /** Shows something, as it was left when `view` is given. */
  readonly show: (visit: Visit | null, view?: string) => void;
  /** How the open thing is to be found again. */
  readonly view: () => string | undefined;
  /** Closes what lies over the open thing; false when there is nothing. */
  readonly closeOverlay: () => boolean;
  /** Whether a file or folder is no longer where it was. */
  readonly isGone: (visit: Visit) => Promise<boolean>;
}

/**
 * Goes through what was opened, by the browser's history: its buttons, a reload and a link work as they do everywhere.
 */
export class Visits {
  private entry: Entry = { id: randomId(), depth: 0, visit: null };
  /** Ids of entries that "back" and "forward" pass over. */
  private readonly gone = new Set<string>();

  constructor(private readonly screen: VisitScreen) {}

  /** Shows where a reload left off, else what the address asks for, else the file list. */
  start(): void {
    addEventListener('popstate', this.onMove);
    addEventListener('pagehide', this.keepView);
    const left: Entry | null = history.state;
    if (left) {
      this.enter(left);
      return;
    }
    const asked = visitIn(location.search);
    // The list lies behind what a link opens.
    history.replaceState(this.entry, '', addressOf(null));
    if (asked) this.open(asked);
    else this.enter(this.entry);
  }

  /** `view` is how it is to be shown at first. */
  open(visit: Visit, view?: string): void {
    const shown = this.entry.visit;
    if (shown?.target === visit.target && shown.kind === visit.kind) {
      // A step back to the same thing would look as if nothing had happened.
      this.screen.show(visit, view);
      return;
    }
    this.keepView();
    void this.forgetIfGone(this.entry);
    const next = { id: randomId(), depth: this.entry.depth + 1, visit };
    history.pushState(next, '', addressOf(visit));
    if (view) sessionStorage.setItem(next.id, view);
    this.enter(next);
  }

  /**
   * Call it when something is laid over what is open. "Back" closes that, and over the first list there is no step that it
   * could take back.
   */
  leaveStepBehind(): void {
    if (this.entry.depth > 0) return;
    this.entry = { ...this.entry, id: randomId(), depth: 1 };
    history.pushState(this.entry, '');
  }

  /** Closes an overlay, else goes to what was open before, at last to the file list. */
  back(): void {
    if (!this.screen.closeOverlay()) history.back();
  }

  /** What is renamed while it is open comes as a new visit. The old name leads nowhere. */
  private async forgetIfGone({ id, visit }: Entry): Promise<void> {
    if (visit && (await this.screen.isGone(visit))) this.gone.add(id);
  }

  private readonly onMove = ({ state }: PopStateEvent): void => {
    const next: Entry | null = state;
    if (!next || next.id === this.entry.id) return;
    const steps = this.entry.depth - next.depth;
    // The browser has already gone back when it says so.
    if (steps > 0 && this.screen.closeOverlay()) {
      history.go(steps);
      return;
    }
    const isSameList = next.visit === null && this.entry.visit === null;
    if (isSameList) this.entry = next;
    if (isSameList || this.gone.has(next.id)) {
      history.go(steps > 0 ? -1 : 1);
      return;
    }
    this.keepView();
    this.enter(next);
  };

  private enter(entry: Entry): void {
    this.entry = entry;
    this.screen.show(entry.visit, sessionStorage.getItem(entry.id) ?? undefined);
  }

  private readonly keepView = (): void => {
    const view = this.entry.visit && this.screen.view();
    if (view) sessionStorage.setItem(this.entry.id, view);
  };
}

/** `?open=<vault path>` opens a file; other kinds are named by `kind`. */
function visitIn(search: string): Visit | null {
  const parameters = new URLSearchParams(search);
  const target = parameters.get('open');
  return target === null ? null : { target, kind: parameters.get('kind') ?? 'note' };
}

/** Leaves the scene in the address alone. */
function addressOf(visit: Visit | null): string {
  const address = new URL(location.href);
  const parameters = new Map([
    ['open', visit?.target],
    ['kind', visit?.kind === 'note' ? undefined : visit?.kind],
  ]);
  for (const [name, value] of parameters) {
    if (value === undefined) address.searchParams.delete(name);
    else address.searchParams.set(name, value);
  }
  return address.href;
}
