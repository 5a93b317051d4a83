// `npm start`: shows the app in a browser, over a folder of notes.
import { optionsKeptByNpm } from './optionsKeptByNpm.mjs';
import { buildWhenChanged, installPackages, project } from './setUp.mjs';

const help = `npm start [folder] [--port N] [--no-open]

Shows the app in a browser, over a folder of Markdown notes. Without a folder it opens a private copy of the demo vault,
so that trying things out changes nothing here.

  --port N     the port to use (default: the first free one from 4600 on)
  --no-open    don't open the browser
  --help       this text (npm start -- --help)`;

process.argv.push(...optionsKeptByNpm(process.argv));
if (process.argv.includes('--help')) console.log(help);
else {
  installPackages();
  buildWhenChanged();
  await import(`${project}dist-host/main.js`);
}
