import { appOrigin } from '../../bridge/vaultSettings';
import type { DiagramRender, DiagramRequest, DiagramResult } from '../../diagram/messages';

const diagramTimeoutMs = 30000;
let diagramFrame: Promise<HTMLIFrameElement> | undefined;
let diagramQueue: Promise<unknown> = Promise.resolve();
let nextDiagramRequestId = 1;

/** Address of the document that draws diagrams, apart from the page. */
export function diagramFrameUrl(): string {
  return `${appOrigin()}/diagram.html`;
}

/** The hidden frame around that document. It is loaded for the first diagram that has to be drawn, and stays. */
export function loadDiagramFrame(): Promise<HTMLIFrameElement> {
  diagramFrame ??= new Promise((resolve, reject) => {
    const url = diagramFrameUrl();
    const frame = document.createElement('iframe');
    frame.ariaHidden = 'true';
    frame.tabIndex = -1;
    // Out of sight, but of a real size, which drawings are laid out for.
    frame.style.cssText =
      'position: fixed; top: 0; left: -20000px; width: 1200px; height: 900px; border: 0; pointer-events: none';
    frame.addEventListener('load', () => resolve(frame), { once: true });
    frame.addEventListener('error', () => reject(new Error(`diagram renderer: ${url} failed to load`)), { once: true });
    frame.src = url;
    document.body.append(frame);
  });
  return diagramFrame;
}

/** Draws a diagram at once. The frame can only draw one at a time: use `renderDiagram`. */
export async function requestDiagram(source: string): Promise<DiagramRender> {
  const { contentWindow } = await loadDiagramFrame();
  if (!contentWindow) throw new Error('diagram renderer: the frame has no window');
  const id = nextDiagramRequestId++;
  const result = await answerFrom(contentWindow, { orvu: 'diagram-request', id, source });
  if (!result.ok) throw new Error(result.message);
  const { light, dark, width, height } = result;
  return { light, dark, width, height };
}

function answerFrom(frame: Window, request: DiagramRequest): Promise<DiagramResult> {
  return new Promise((resolve, reject) => {
    const settle = () => {
      removeEventListener('message', listen);
      clearTimeout(timer);
    };
    const listen = ({ source, data }: MessageEvent<DiagramResult | null>) => {
      if (source !== frame || data?.orvu !== 'diagram-result' || data.id !== request.id) return;
      settle();
      resolve(data);
    };
    const timer = setTimeout(() => {
      settle();
      reject(new Error(`diagram renderer: no answer after ${diagramTimeoutMs} ms`));
    }, diagramTimeoutMs);
    addEventListener('message', listen);
    frame.postMessage(request, new URL(diagramFrameUrl()).origin);
  });
}

/** Draws a diagram for both themes, after all those asked for before. Fails with what is wrong in the source. */
export function renderDiagram(source: string): Promise<DiagramRender> {
  const render = diagramQueue.then(() => requestDiagram(source));
  diagramQueue = render.catch(() => {});
  return render;
}

let renderedCallback = () => {};

/** Sets the one function that is called when the host has got a drawing that it lacked. */
export function setDiagramRenderedCallback(callback: () => void): void {
  renderedCallback = callback;
}

export function diagramRenderedCallback(): void {
  renderedCallback();
}
