const linkSchemes = /^(?:https?|mailto|tel|orvu):/i;
const fileSchemes = /^(?:(?:orvu|blob):|data:(?:image|audio|video)\/)/i;
/** A scheme, or two slashes, which the URL parser takes in either direction. */
const elsewhere = /^(?:[a-z][a-z\d+.-]*:|[/\\]{2})/i;

let fileOrigin = 'orvu:';

/** Tells where the files of the vault are served. From all other origins nothing is loaded. */
export function setFileOrigin(origin: string): void {
  fileOrigin = `${origin}/`;
}

/** Addresses as Chromium's URL parser reads them: it skips blanks and control characters. */
const withoutBlanks = (address: string) => address.replace(/[\p{Cc}\s]/gu, '');

/** Whether a link may lead there. A path without a scheme may not: following it would leave the app. */
export function isLinkAddress(address: string): boolean {
  return linkSchemes.test(withoutBlanks(address)) || isFragment(address);
}

/** Whether a picture, a sound or a form may use the address. The web's may not: it would learn who reads, and what was typed. */
export function isFileAddress(address: string): boolean {
  const read = withoutBlanks(address);
  return !elsewhere.test(read) || fileSchemes.test(read) || read.startsWith(fileOrigin);
}

/** Whether the address is a place of the same page. */
export function isFragment(address: string): boolean {
  return address.startsWith('#');
}

/** Whether a style or a paint loads anything from outside its own document. */
export function loadsFiles(css: string): boolean {
  return /url\((?!\s*["']?#)|image-set\(|\\/i.test(css);
}
