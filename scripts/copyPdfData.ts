import { cpSync } from 'node:fs';
import type { Plugin } from 'vite';

/** What PDF.js fetches when a document needs it: image decoders, character maps, and the fonts that a PDF may leave out. */
const folders = ['wasm', 'cmaps', 'standard_fonts'];

/** Puts the data of PDF.js beside the page, without the engine that would run the scripts of a PDF. */
export function copyPdfData(): Plugin {
  return {
    name: 'copy-pdf-data',
    apply: 'build',
    applyToEnvironment: ({ name }) => name === 'client',
    writeBundle({ dir }) {
      for (const folder of folders) {
        cpSync(`node_modules/pdfjs-dist/${folder}`, `${dir}/pdf/${folder}`, {
          recursive: true,
          dereference: true,
          filter: (path) => !/quickjs/i.test(path),
        });
      }
    },
  };
}
