import type { DiagramRequest, DiagramResult } from './messages';
import { renderBothThemes } from './renderBothThemes';

// The script of the diagram frame: messages are all that goes in and out.
window.addEventListener('message', ({ data, source, origin }: MessageEvent<unknown>) => {
  if (!source || !isRequest(data)) return;
  const targetOrigin = origin && origin !== 'null' ? origin : '*';
  void answer(data).then((result) => source.postMessage(result, { targetOrigin }));
});

function isRequest(data: unknown): data is DiagramRequest {
  const { orvu, id, source } = Object(data);
  return orvu === 'diagram-request' && typeof id === 'number' && typeof source === 'string';
}

async function answer({ id, source }: DiagramRequest): Promise<DiagramResult> {
  try {
    return { orvu: 'diagram-result', id, ok: true, ...(await renderBothThemes(source)) };
  } catch (error) {
    return { orvu: 'diagram-result', id, ok: false, message: diagramErrorText(error) };
  }
}

/** What the renderer says is wrong. Its parse errors may keep the better text in a field of their own. */
function diagramErrorText(failure: unknown): string {
  const { str, message } = Object(failure);
  return [str, message].find((text) => typeof text === 'string' && text) ?? String(failure);
}
