import { render } from 'preact';
import { provideIconFiles } from '../../../src/shared/icons/iconCatalogue';
import { Gallery } from './Gallery';
import { hills } from './pictures';

/** The catalogues are read as the page reads them: at once, when a glyph is first asked for. */
function readText(name: string): string {
  const request = new XMLHttpRequest();
  request.open('GET', `./${name}`, false);
  request.send();
  return request.responseText;
}

provideIconFiles({ readText, imageUrl: () => hills });

const surface = document.getElementById('surface');
if (surface) render(<Gallery />, surface);
