/** A file beside the page, at once: icons are drawn as soon as they are asked for, so their catalogue can't be waited for. */
export function readBundleFile(name: string): string {
  const request = new XMLHttpRequest();
  request.open('GET', `./${name}`, false);
  request.send();
  return request.responseText;
}
