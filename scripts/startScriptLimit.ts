import { gzipSync } from 'node:zlib';
import type { Plugin } from 'vite';

/** The most script that the page may load at its start: kilobytes, compressed. */
export const startScriptLimitKb = 345;

/** The largest that `design-components.js` may be, which every published page loads: kilobytes, compressed. */
export const componentsScriptLimitKb = 20;

/** The size of scripts as the limit counts it. */
export function compressedKb(scripts: readonly (string | Uint8Array)[]): number {
  return scripts.reduce((sum, script) => sum + gzipSync(script).length, 0) / 1024;
}

/**
 * Fails the build of an environment when its entry, with every chunk that this imports statically, passes the limit.
 * `npm start` only warns.
 */
export function startScriptLimit(limitKb = startScriptLimitKb, environment = 'client'): Plugin {
  return {
    name: 'start-script-limit',
    applyToEnvironment: ({ name }) => name === environment,
    generateBundle(_, bundle) {
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
      const atStart = new Set(chunks.filter(({ isEntry }) => isEntry));
      for (const { imports } of atStart) {
        for (const chunk of chunks) if (imports.includes(chunk.fileName)) atStart.add(chunk);
      }
      const size = compressedKb([...atStart].map(({ code }) => code));
      if (size <= limitKb) return;
      const problem =
        `The ${environment} build loads ${Math.ceil(size)} KB of compressed script at its start; the limit is ${limitKb} KB. ` +
        'Load screens and heavy libraries with import().';
      if (process.env.npm_lifecycle_event === 'start') this.warn(problem);
      else this.error(problem);
    },
  };
}
