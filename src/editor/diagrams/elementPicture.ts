import { bytesToBase64 } from '../../bridge/base64';

/** Paper around what is shown, in pixels of the page. */
const margin = 16;
/** Phones refuse larger pictures. */
const mostPixels = 16_000_000;

export interface Size {
  readonly width: number;
  readonly height: number;
}

/**
 * A PNG picture of an element as the page shows it. It is drawn from an SVG image, which has to bring along all it
 * needs: the element, the page's style sheets and the font.
 */
export async function elementPicture(element: Element, size: Size): Promise<Blob> {
  const [width, height] = [size.width + 2 * margin, size.height + 2 * margin];
  const image = new Image();
  // Not by a blob's address: Chromium 156 taints a canvas that has drawn a `foreignObject` from one. Once it no longer
  // does, a blob saves the encoding.
  image.src = `data:image/svg+xml,${encodeURIComponent(await pageAround(element, width, height))}`;
  await image.decode();
  const scale = Math.min(devicePixelRatio || 1, Math.sqrt(mostPixels / (width * height)));
  const canvas = new OffscreenCanvas(Math.round(width * scale), Math.round(height * scale));
  canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas.convertToBlob({ type: 'image/png' });
}

/** The root of the SVG stands for the root of the page, which carries themes and preferences. */
async function pageAround(element: Element, width: number, height: number): Promise<string> {
  const root = document.documentElement;
  const { colorScheme, fontSize } = getComputedStyle(root);
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  for (const { name, value } of root.attributes) svg.setAttribute(name, value);
  svg.setAttribute('data-theme', colorScheme);
  svg.setAttribute('width', `${width}`);
  svg.setAttribute('height', `${height}`);
  svg.style.fontSize = fontSize;

  const styles = document.createElementNS(svg.namespaceURI, 'style');
  styles.textContent = await styleSheets();
  const page = document.createElementNS(svg.namespaceURI, 'foreignObject');
  page.setAttribute('width', '100%');
  page.setAttribute('height', '100%');
  const paper = document.createElement('div');
  paper.dir = root.dir;
  paper.style.cssText = `box-sizing: border-box; height: 100%; padding: ${margin}px; background: var(--orvu-surface-1)`;
  paper.append(element.cloneNode(true));
  page.append(paper);
  svg.append(styles, page);
  return new XMLSerializer().serializeToString(svg);
}

/** As they are written: `cssText` doesn't give back all that was parsed of them. */
async function styleSheets(): Promise<string> {
  const texts = await Promise.all(
    Array.from(document.styleSheets, async ({ href, ownerNode }) =>
      href ? (await fetch(href)).text() : ownerNode?.textContent,
    ),
  );
  const css = texts.join('\n');
  const [address, path] = /url\("?([^")]*InterVariable\.woff2)"?\)/.exec(css) ?? [];
  return address && path ? css.replace(address, `url(${await dataAddress(path)})`) : css;
}

async function dataAddress(path: string): Promise<string> {
  const file = await (await fetch(path)).arrayBuffer();
  return `data:font/woff2;base64,${bytesToBase64(new Uint8Array(file))}`;
}
