/** What would let a note cover the app around it. */
const refusedProperties = ['position', 'z-index'];

/** Whether a style or a paint loads anything from outside its own document. */
export function loadsFiles(css: string): boolean {
  return /url\((?!\s*["']?#)|image-set\(|\\/i.test(css);
}

/** The declarations of a `style` attribute that may stay. */
export function cleanDeclarations(css: string): string {
  const { style } = document.createElement('i');
  style.cssText = css;
  const refused = refusedProperties.filter((property) => style.getPropertyValue(property) !== '');
  if (refused.length === 0) return loadsFiles(css) ? '' : css;
  for (const property of refused) style.removeProperty(property);
  return loadsFiles(style.cssText) ? '' : style.cssText;
}

/** The rules of a drawing's style sheet that reach nothing but the drawing with this id. */
export function cleanDrawingStyles(css: string, id: string): string {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(css);
  return Array.from(sheet.cssRules, (rule) => cleanRule(rule, `#${CSS.escape(id)}`)).join('');
}

function cleanRule(rule: CSSRule, drawing: string): string {
  if (!(rule instanceof CSSStyleRule)) return '';
  const selectors = rule.selectorText.split(',').map((selector) => selector.trim().replace(/^svg(?=#)/, ''));
  const isInside = selectors.every(
    (selector) => selector.startsWith(drawing) && /^(?:$|[\s.:>[])/.test(selector.slice(drawing.length)),
  );
  const declarations = isInside ? cleanDeclarations(rule.style.cssText) : '';
  // An element of the app may have the same id, but is no drawing.
  return declarations && `${selectors.map((selector) => `svg${selector}`).join(', ')} { ${declarations} }\n`;
}
