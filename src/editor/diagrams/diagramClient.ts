import { appOrigin } from '../../bridge/vaultSettings';
import type { DiagramRender, DiagramRequest, DiagramResult } from '../../diagram/messages';
import { isTypingTarget } from '../../shared/keyboard';
import { whenIdle } from '../../shared/whenIdle';

/*
 * Diagrams are drawn by a document of their own, in a hidden frame: the renderer is large, and what it makes of a source
 * stays outside the page until it has been cleaned.
 */

const diagramTimeoutMs = 30000;
/** Whoever has written nothing for so long is taken to have stopped. */
const typingPauseMs = 400;
const longestIdleWaitMs = 500;

let diagramFrame: Promise<HTMLIFrameElement> | undefined;
let diagramQueue: Promise<unknown> = Promise.resolve();
let nextDiagramRequestId = 1;

function diagramFrameUrl(): string {
  return `${appOrigin()}/diagram.html`;
}

/** The frame, loaded for the first diagram that has to be drawn. A load that failed isn't tried again. */
export function loadDiagramFrame(): Promise<HTMLIFrameElement> {
  diagramFrame ??= new Promise((resolve, reject) => {
    const url = diagramFrameUrl();
    const frame = document.createElement('iframe');
    frame.ariaHidden = 'true';
    frame.tabIndex = -1;
    // Out of sight, but of a real size: drawings are laid out for it.
    frame.style.cssText =
      'position: fixed; top: 0; left: -20000px; width: 1200px; height: 900px; border: 0; pointer-events: none';
    frame.addEventListener('load', () => resolve(frame), { once: true });
    frame.addEventListener('error', () => reject(new Error(`diagram renderer: ${url} failed to load`)), { once: true });
    frame.src = url;
    document.body.append(frame);
  });
  return diagramFrame;
}

/** One exchange with the frame, which draws one diagram at a time: `renderDiagram` waits for its turn. */
async function requestDiagram(source: string): Promise<DiagramRender> {
  const { contentWindow } = await loadDiagramFrame();
  if (!contentWindow) throw new Error('diagram renderer: the frame has no window');
  const id = nextDiagramRequestId++;
  const result = await answerTo({ orvu: 'diagram-request', id, source }, contentWindow);
  if (!result.ok) throw new Error(result.message);
  const { light, dark, width, height } = result;
  return { light, dark, width, height };
}

function answerTo(request: DiagramRequest, frame: Window): Promise<DiagramResult> {
  return new Promise((resolve, reject) => {
    const stopWaiting = () => {
      removeEventListener('message', listen);
      clearTimeout(timer);
    };
    const listen = ({ source, data }: MessageEvent<DiagramResult | null>) => {
      if (source !== frame || data?.orvu !== 'diagram-result' || data.id !== request.id) return;
      stopWaiting();
      resolve(data);
    };
    const timer = setTimeout(() => {
      stopWaiting();
      reject(new Error(`diagram renderer: no answer after ${diagramTimeoutMs} ms`));
    }, diagramTimeoutMs);
    addEventListener('message', listen);
    frame.postMessage(request, new URL(diagramFrameUrl()).origin);
  });
}

/** Draws a diagram for both themes, after all those asked for before. Fails with what is wrong with the source. */
export function renderDiagram(source: string): Promise<DiagramRender> {
  const render = diagramQueue.then(pause).then(() => requestDiagram(source));
  diagramQueue = render.catch(() => {});
  return render;
}

/** The frame shares the page's thread, and no letter may wait for a drawing. */
async function pause(): Promise<void> {
  const isWriting = () => isTypingTarget(document.activeElement);
  // WebKit counts no events in most versions: there a drawing waits only for idle time.
  const written = () => performance.eventCounts?.get('beforeinput');
  for (let before: number | undefined; isWriting() && written() !== before; ) {
    before = written();
    await new Promise((resolve) => setTimeout(resolve, typingPauseMs));
  }
  await new Promise((resolve) => whenIdle(resolve, { timeout: longestIdleWaitMs }));
}

let diagramRenderedCallback = () => {};

/** Sets the one function that is called when the host has got a drawing that it lacked. */
export function setDiagramRenderedCallback(callback: () => void): void {
  diagramRenderedCallback = callback;
}

export function diagramRendered(): void {
  diagramRenderedCallback();
}
