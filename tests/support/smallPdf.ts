/** A PDF of black pages, 200 by 100 points each. It has no cross-reference table, which PDF.js builds by itself. */
export function smallPdf(pageCount = 1): string {
  const pages = Array.from({ length: pageCount }, (_, index) => index + 4);
  return [
    '%PDF-1.4',
    '1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj',
    `2 0 obj<</Type/Pages/Kids[${pages.map((id) => `${id} 0 R`).join(' ')}]/Count ${pageCount}>>endobj`,
    '3 0 obj<</Length 16>>stream\n0 0 200 100 re f\nendstream endobj',
    ...pages.map((id) => `${id} 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 200 100]/Contents 3 0 R>>endobj`),
    'trailer<</Root 1 0 R>>',
  ].join('\n');
}
