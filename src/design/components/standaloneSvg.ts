/** What a drawing gets from the page's style sheets, and must carry itself anywhere else. */
const SVG_PAINT = [
  'fill',
  'fill-opacity',
  'stroke',
  'stroke-width',
  'stroke-dasharray',
  'stroke-linecap',
  'stroke-opacity',
  'opacity',
  'color',
  'font-family',
  'font-size',
  'font-weight',
  'text-anchor',
  'stop-color',
];

function freezePaint(source: Element, copy: Element): void {
  const computed = getComputedStyle(source);
  let style = '';
  for (const name of SVG_PAINT) {
    const value = computed.getPropertyValue(name);
    if (value) style += `${name}:${value};`;
    copy.removeAttribute(name);
  }
  copy.setAttribute('style', style);
  copy.removeAttribute('class');
}

function standalone(svg: SVGSVGElement): SVGSVGElement {
  const copy = document.importNode(svg, true);
  const copies = [copy, ...copy.querySelectorAll('*')];
  for (const [index, source] of [svg, ...svg.querySelectorAll('*')].entries()) {
    const target = copies[index];
    if (target) freezePaint(source, target);
  }
  copy.setAttributeNS('http://www.w3.org/2000/xmlns/', 'xmlns', 'http://www.w3.org/2000/svg');
  return copy;
}

/** The text of a drawing that looks the same without the page. */
export function svgText(svg: SVGSVGElement): string {
  return new XMLSerializer().serializeToString(standalone(svg));
}

/** A drawing as PNG, at its own size in the pixels of this screen. Fails or answers null when there is none. */
export async function svgPicture(svg: SVGSVGElement): Promise<Blob | null> {
  const { baseVal: viewBox } = svg.viewBox;
  const { width, height } = viewBox?.width > 0 ? viewBox : svg.getBoundingClientRect();
  const image = new Image();
  image.src = URL.createObjectURL(new Blob([svgText(svg)], { type: 'image/svg+xml' }));
  const canvas = document.createElement('canvas');
  const pixels = (length: number) => Math.max(1, Math.round(length * (devicePixelRatio || 1)));
  try {
    await image.decode();
    canvas.width = pixels(width);
    canvas.height = pixels(height);
    canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
  } finally {
    URL.revokeObjectURL(image.src);
  }
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/png'));
}
