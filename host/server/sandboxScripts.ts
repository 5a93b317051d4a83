import type { ServerResponse } from 'node:http';

/** Gives a file that can run scripts an origin of its own, in a frame and in a tab: it can read nothing of ours. */
export function sandboxScripts(response: ServerResponse, mediaType: string): void {
  if (/html|xml/.test(mediaType)) {
    response.setHeader('Content-Security-Policy', 'sandbox allow-scripts allow-forms allow-popups');
  }
}
