import { cpSync } from 'node:fs';
import type { Plugin } from 'vite';

/** What PDF.js fetches when a document needs it: image decoders, character maps, and the fonts that a PDF may leave out. */
const folders = ['wasm', 'cmaps', 'standard_fonts'];

/** Safari before 17.4 lacks this, and the legacy build of PDF.js 6.5 brings no replacement. Remove once 17.4 is the oldest. */
const withResolvers =
  'Promise.withResolvers??=function(){let a,b;return{promise:new this((c,d)=>{a=c;b=d}),resolve:a,reject:b}};\n';

/** Puts the data of PDF.js beside the page, without the engine that would run the scripts of a PDF. */
export function copyPdfData(): Plugin {
  return {
    name: 'copy-pdf-data',
    apply: 'build',
    applyToEnvironment: ({ name }) => name === 'client',
    transform: {
      filter: { id: /pdfjs-dist\/legacy\/build\/pdf\.mjs$/ },
      handler: (code) => ({ code: withResolvers + code, map: null }),
    },
    generateBundle(_, bundle) {
      const worker = bundle['pdf.worker.min.mjs'];
      if (worker?.type !== 'asset') throw new Error('The worker of PDF.js has another name');
      worker.source = withResolvers + Buffer.from(worker.source).toString();
    },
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
