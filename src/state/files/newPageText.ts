import { designSystemForPath } from '../vault/designSystems';

/** The way from a folder to a file: "../design/system.css", "./system.css". */
function relativeLinkPath(folder: string, target: string): string {
  const from = folder.split('/').filter(Boolean);
  const to = target.split('/');
  let shared = 0;
  while (shared < from.length && shared < to.length - 1 && from[shared] === to[shared]) shared++;
  const path = [...from.slice(shared).map(() => '..'), ...to.slice(shared)].join('/');
  return /^[./]/.test(path) ? path : `./${path}`;
}

/** Nothing that would end the address, or the attribute in double quotes around it, stays as it is. */
function address(folder: string, target: string): string {
  return relativeLinkPath(folder, target).split('/').map(encodeURIComponent).join('/');
}

/** A new page in a folder, tied to the design system that applies there. */
export function newPageText(folder: string): string {
  const { css, js } = designSystemForPath(folder) ?? {};
  return [
    '<!doctype html>',
    '<html lang="en">',
    '<head>',
    '  <meta charset="utf-8">',
    '  <title>Untitled</title>',
    ...(css ? [`  <link rel="stylesheet" href="${address(folder, css)}">`] : []),
    '</head>',
    '<body>',
    '  <h1>Untitled</h1>',
    ...(js ? [`  <script src="${address(folder, js)}"></script>`] : []),
    '</body>',
    '</html>',
    '',
  ].join('\n');
}
