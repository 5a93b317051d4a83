const linkSchemes = /^(?:https?|mailto|tel|orvu):/i;
const fileSchemes = /^(?:(?:https?|orvu|blob):|data:(?:image|audio|video)\/)/i;
const anyScheme = /^[a-z][a-z\d+.-]*:/i;

/** Addresses as Chromium's URL parser reads them: it skips blanks and control characters. */
const withoutBlanks = (address: string) => address.replace(/[\p{Cc}\s]/gu, '');

/** Whether a link may lead there. A path without a scheme may not: following it would leave the app. */
export function isLinkAddress(address: string): boolean {
  return linkSchemes.test(withoutBlanks(address)) || isFragment(address);
}

/** Whether a picture, a sound or a form may use the address. */
export function isFileAddress(address: string): boolean {
  const read = withoutBlanks(address);
  return fileSchemes.test(read) || !anyScheme.test(read);
}

/** Whether the address is a place of the same page. */
export function isFragment(address: string): boolean {
  return address.startsWith('#');
}
