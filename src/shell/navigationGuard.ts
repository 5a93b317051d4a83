import { isFragment } from '../shared/html/cleanAddress';

const isLink = (node: EventTarget) => node instanceof HTMLAnchorElement || node instanceof SVGAElement;

/** Whoever shows a link opens it. One that is left to Chromium would put its page in the place of the app. */
function preventNavigation(event: MouseEvent): void {
  const link = event.composedPath().find(isLink);
  if (link && !isFragment(link.getAttribute('href') ?? '')) event.preventDefault();
}

export function startNavigationGuard(): void {
  addEventListener('click', preventNavigation);
  addEventListener('auxclick', preventNavigation);
}
