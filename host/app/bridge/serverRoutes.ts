import { boardText } from '../../core/boards/boardText';
import { knownAnswer, wholeAnswer } from './largeAnswers';
import { LastWrites } from './lastWrites';

/** Chromium 156 sends long texts many times faster as a blob; remove once strings are as fast. */
const textLimit = 50_000;

const noAnswer = 'ORVU_ERROR: the preview does not answer. Is it still running?';
const noAnswerEnvelope = JSON.stringify({ err: noAnswer });

const lastWrites = new LastWrites();

/** Asks the server and blocks until it answers. Gives the answer's envelope. */
export function callServer(token: string, method: string, argsJson: string): string {
  // It takes no file, and a page that goes away saves its board, when the server can't answer any more.
  if (method === 'canvasFormat') return JSON.stringify({ ok: boardText(JSON.parse(JSON.parse(argsJson)[0])) });
  const answer = answerOf(token, method, argsJson);
  if (answer === null && lastWrites.isLeaving) {
    return lastWrites.send(method, argsJson, (more) => bodyOf(token, method, argsJson, more)) ?? noAnswerEnvelope;
  }
  return method === 'write' ? lastWrites.seen(argsJson, answer ?? noAnswerEnvelope) : (answer ?? noAnswerEnvelope);
}

/** Null when there is none: Chromium refuses synchronous XHR while a page goes away. */
function answerOf(token: string, method: string, argsJson: string): string | null {
  const request = new XMLHttpRequest();
  request.open('POST', './host/call', false);
  try {
    request.send(bodyOf(token, method, argsJson, `,"known":${knownAnswer(method, argsJson)}`));
    return wholeAnswer(method, argsJson, request);
  } catch {
    return null;
  }
}

/** The answer comes with the pushes. Settles false when the server can't be reached. */
export async function requestServer(token: string, id: number, method: string, argsJson: string): Promise<void> {
  const body = bodyOf(token, method, argsJson, `,"id":${id}`);
  const response = await fetch('./host/request', { method: 'POST', body }).catch(() => null);
  if (!response) throw new Error(noAnswer);
  if (!response.ok) throw new Error((await response.json()).err);
}

function bodyOf(token: string, method: string, argsJson: string, more = ''): string | Blob {
  const text = `{"token":${JSON.stringify(token)},"method":${JSON.stringify(method)},"args":${argsJson}${more}}`;
  return text.length > textLimit ? new Blob([text]) : text;
}
