/** HTML as the browser writes it after parsing it, to compare texts that differ in spelling only. */
export function parsedHtml(html: string): string {
  return new DOMParser().parseFromString(`<body>${html}`, 'text/html').body.innerHTML;
}
