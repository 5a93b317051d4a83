/*
 * Renders one piece of vault-page HTML that uses the orvu elements, sent through the same cleaning
 * as other HTML. The code behind the elements is loaded separately, after the first render.
 */
import { useEffect } from 'preact/hooks';
import { cleanHtml } from '../../../../src/shared/html/cleanHtml';
import { HtmlContent } from '../../../../src/shared/html/HtmlContent';
import type { GallerySection } from '../section';

export const pageComponentSections: readonly GallerySection[] = [
  { title: 'Components of vault pages', Samples: PageComponents },
];

const sample = `<orvu-stack>
  <orvu-tabs label="Watering">
    <orvu-tab label="Spring">Only what’s new.</orvu-tab>
    <orvu-tab label="Summer">Everything, before seven.</orvu-tab>
  </orvu-tabs>
  <orvu-details summary="May I use a hose?">To fill a can, yes.</orvu-details>
  <orvu-grid min="140px"><orvu-card>Beans</orvu-card><orvu-card>Peppers</orvu-card></orvu-grid>
  <orvu-copy><pre>PLOT 14 / RENT AND WATER</pre></orvu-copy>
  <orvu-search></orvu-search>
  <orvu-form>
    <form action="nowhere"><label>Your email <input name="email" type="email" required></label><button>Send</button></form>
  </orvu-form>
</orvu-stack>`;

function PageComponents() {
  // Imported on mounting, so the module is not loaded until this section is shown. The void
  // matters: without it the effect would return a promise where Preact expects a cleanup function
  // or nothing.
  useEffect(() => void import('../../../../src/design/components/main'), []);
  return <HtmlContent html={cleanHtml(sample)} />;
}
