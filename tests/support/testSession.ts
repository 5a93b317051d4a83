/*
 * Puts a board document on the test host as a file and opens an editing session on it, with
 * nothing mounted. The file is written and the tree refreshed before the store is acquired by
 * path. Cleanup is tied to the running test, so call it from within one.
 */
import { onTestFinished } from 'vitest';
import { host } from './pageHost';
import type { CanvasFile } from '../../src/bridge/records/boards';
import { setVaultSettings } from '../../src/bridge/vaultSettings';
import { refreshTree } from '../../src/bridge/vaultTree';
import { type BoardSession, createBoardSession } from '../../src/canvas/session';
import { acquireCanvasStore, releaseCanvasStore } from '../../src/canvas/store/canvasStores';
import { dismissToast } from '../../src/shared/toast/toast';
import { boardFileText } from './boardRecords';

let boards = 0;

/** A session on "Road.canvas" in a folder of its own, without a screen. It sees 400 by 800 units from the origin. */
export function openTestSession(doc: CanvasFile): BoardSession {
  setVaultSettings(host.initOptions());
  host.reset();
  dismissToast();
  // Two calls give plans0/Road.canvas and plans1/Road.canvas: the same name, but a new path each
  // time.
  const path = `plans${boards++}/Road.canvas`;
  host.files.write(path, boardFileText(doc));
  refreshTree();
  const session = createBoardSession({ leafId: null, store: acquireCanvasStore(path), mode: 'edit' });
  // No element is measured here, so the size is set by hand.
  session.camera.size.value = { width: 400, height: 800 };
  onTestFinished(() => {
    session.camera.stop();
    releaseCanvasStore(session.store);
  });
  return session;
}
