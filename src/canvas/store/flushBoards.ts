import { reportVaultError } from '../../bridge/vaultTree';
import { EventHub } from '../../shared/eventHub';

// Apart from the store, so that the main script can save boards without holding their code.
const hub = new EventHub<undefined>();

export function onFlushBoards(save: () => void): () => void {
  return hub.on(save);
}

/** Saves every open board now. */
export function flushBoards(): void {
  hub.deliverToAll(undefined, reportVaultError);
}
