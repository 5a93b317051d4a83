import { defineConfig, type EnvironmentOptions } from 'vite';
import { copyPdfData } from './scripts/copyPdfData.ts';
import { spreadSelectors } from './scripts/spreadSelectors.ts';
import { componentsScriptLimitKb, startScriptLimit } from './scripts/startScriptLimit.ts';

/** The oldest that the README promises. Without Safari's own two, the style sheets lose what only Safari needs. */
const browsers = ['chrome119', 'firefox128', 'safari16.4', 'ios16.4'];

const sheets = ['layout', 'components', 'design-components', 'content', 'app'];

/** One of the independent outputs of the build. `dist/` is what an app ships, `dist-host/` is our preview around it. */
function part(input: Record<string, string>, output = {}, build = {}): EnvironmentOptions {
  return {
    consumer: 'client',
    build: {
      outDir: 'dist',
      emptyOutDir: false,
      copyPublicDir: false,
      modulePreload: false,
      // What loads on demand may be large; what loads at the start has `startScriptLimit`.
      chunkSizeWarningLimit: Number.POSITIVE_INFINITY,
      target: browsers,
      rolldownOptions: { input, output: { entryFileNames: '[name].js', assetFileNames: '[name][extname]', ...output } },
      ...build,
    },
  };
}

export default defineConfig({
  base: './',
  publicDir: 'static',
  plugins: [
    startScriptLimit(),
    startScriptLimit(componentsScriptLimitKb, 'components'),
    copyPdfData(),
    spreadSelectors(),
  ],
  environments: {
    client: part(
      { content: 'src/shell/main.ts' },
      { chunkFileNames: 'chunks/[name]-[hash].js' },
      { copyPublicDir: true },
    ),
    // In chunks: a first flowchart needs a sixth of the renderer, and is drawn sooner than from one file.
    diagram: part({ diagram: 'src/diagram/main.ts' }, { chunkFileNames: 'diagram/[name]-[hash].js' }),
    // One function without imports: published pages load it as a classic script, the app as a module.
    components: part({ 'design-components': 'src/design/components/main.ts' }, { format: 'iife' }),
    styles: part({
      tokens: 'src/design/tokens.css',
      ...Object.fromEntries(sheets.map((name) => [name, `src/design/sheets/${name}.css`])),
    }),
    preview: part(
      {
        bridge: 'host/app/bridge.ts',
        app: 'host/app/main.tsx',
        gallery: 'host/app/gallery/main.tsx',
        phone: 'host/app/phone.css',
      },
      { chunkFileNames: 'chunks/[name]-[hash].js' },
      { outDir: 'dist-host/app' },
    ),
    host: {
      consumer: 'server',
      resolve: { noExternal: true },
      build: {
        outDir: 'dist-host',
        emptyOutDir: false,
        copyPublicDir: false,
        target: 'node20',
        rolldownOptions: { input: 'host/server/main.ts', output: { entryFileNames: 'main.js' } },
      },
    },
  },
  builder: {
    async buildApp(builder) {
      for (const environment of Object.values(builder.environments)) {
        if (environment.name !== 'ssr') await builder.build(environment);
      }
    },
  },
});
