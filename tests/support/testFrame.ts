/** The diagram frame for tests: the page as it ships, with its script and tokens as they are written. */
export async function diagramPage(extraHead = ''): Promise<string> {
  const page = await fetch('/diagram.html');
  return (await page.text())
    .replace('./diagram.js', '/src/diagram/main.ts')
    .replace('./tokens.css', '/src/design/tokens.css')
    .replace('</head>', `${extraHead}</head>`);
}

/** Has the frame load parts of the renderer: the test server writes a call to this into each `import()`. */
export function letFrameImport<Opened extends Window>(frame: Opened): Opened {
  return Object.assign(frame, { __vitest_browser_runner__: { wrapDynamicImport: (load: () => unknown) => load() } });
}
