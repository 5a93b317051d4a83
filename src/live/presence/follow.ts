import { batch, type ReadonlySignal, signal } from '@preact/signals';
import { isHtmlPath } from '../../bridge/fileKind';
import { folderPathSet } from '../../bridge/vaultTree';
import { openFile } from '../../state/navigate';
import type { Peer } from './presentPeople';

export interface FollowState {
  readonly account_id: string;
  readonly name: string;
  /** What was last opened here for that person. */
  readonly opened: string | null;
}

export type FollowAction =
  | { readonly kind: 'start'; readonly account_id: string; readonly name: string }
  | { readonly kind: 'stop' }
  /** Where the followed person is now. */
  | { readonly kind: 'peer'; readonly local: string | null }
  /** Where the user is now. */
  | { readonly kind: 'navigated'; readonly path: string | null };

const followState = signal<FollowState | null>(null);

/** The person whose files and folders open here, too. */
export const following: ReadonlySignal<FollowState | null> = followState;

/** The state after an action, and what to open for it. */
export function reduceFollow(
  state: FollowState | null,
  action: FollowAction,
): { readonly state: FollowState | null; readonly open: string | null } {
  switch (action.kind) {
    case 'start':
      return { state: { account_id: action.account_id, name: action.name, opened: null }, open: null };
    case 'stop':
      return { state: null, open: null };
    case 'peer':
      // A page of somebody's making would run its scripts here, without a tap.
      if (!state || !action.local || isHtmlPath(action.local) || action.local === state.opened) {
        return { state, open: null };
      }
      return { state: { ...state, opened: action.local }, open: action.local };
    case 'navigated':
      return { state: state?.opened === null || state?.opened === action.path ? state : null, open: null };
  }
}

/** What the host was asked to open, from the last one that it has shown. The person may be several notes ahead of that. */
let asked: readonly (string | null)[] = [];

export function applyFollowAction(action: FollowAction): void {
  if (action.kind === 'navigated' && asked.includes(action.path)) {
    asked = asked.slice(asked.indexOf(action.path));
    return;
  }
  const { state, open } = reduceFollow(followState.peek(), action);
  followState.value = state;
  if (!state) asked = [];
  if (open === null) return;
  asked = [...asked, open];
  openFile(open, { kind: folderPathSet.peek().has(open) ? 'folder' : 'note' });
}

/** Opens what the person has open, now and whenever they move on. */
export function startFollowing({ account_id, name, local }: Pick<Peer, 'account_id' | 'name' | 'local'>): void {
  batch(() => {
    applyFollowAction({ kind: 'start', account_id, name });
    applyFollowAction({ kind: 'peer', local });
  });
}

export function stopFollowing(): void {
  applyFollowAction({ kind: 'stop' });
}
