/*
 * Starts the preview from the command line: it checks the arguments, settles on a folder, opens
 * the preview there, prints its address and shows it in the browser. Whatever fails on the way is
 * thrown, and ends at the bottom as one message and exit code 1.
 */
import { statSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { errorText } from '../../src/shared/errorText';
import { copyDemoVault } from './demoCopy';
import { openBrowser } from './openBrowser';
import { openPreview } from './preview';
import { personalSecret } from './previewKeys';

const usualPort = 4600;

/** `node dist-host/main.js [folder] [--port N] [--no-open]`; `--project` names a built project other than this one. */
async function main(): Promise<void> {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      port: { type: 'string' },
      'no-open': { type: 'boolean' },
      project: { type: 'string', default: fileURLToPath(new URL('..', import.meta.url)) },
    },
  });
  const port = Number(values.port ?? usualPort);
  if (!Number.isInteger(port) || port < 1 || port > 65_000) throw new Error(`${values.port} is no port number.`);
  const [folder] = positionals;
  // With `throwIfNoEntry: false` a missing path gives undefined instead of throwing, so it gets
  // the same message as a path to a file.
  if (folder && !statSync(folder, { throwIfNoEntry: false })?.isDirectory()) {
    throw new Error(`${folder} is no folder.`);
  }

  // A port named with `--port` gets a single try. Otherwise 100 are allowed, which from 4600
  // reaches 4699.
  const preview = await openPreview({
    folder: folder ?? demoVault(values.project),
    project: values.project,
    port,
    tries: values.port ? 1 : 100,
    secret: personalSecret(),
  });
  if (!preview) throw new Error(`Port ${port} is taken. Another one can be chosen with --port.`);

  // A handler replaces the default end of the process on a signal, so it has to exit by itself.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.once(signal, () => {
      preview.close();
      process.exit(0);
    });
  }
  console.log(`Preview: ${preview.address}`);
  if (!values['no-open']) openBrowser(preview.addressForOnce);
}

function demoVault(project: string): string {
  const copy = copyDemoVault(join(project, 'demo-vault'));
  console.log(`Trying things out changes a copy only: ${copy}`);
  return copy;
}

main().catch((error) => {
  console.error(errorText(error).replace(/^ORVU_[A-Z_]+: /, ''));
  process.exit(1);
});
