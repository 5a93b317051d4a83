import DOMPurify, { type Config, type UponSanitizeAttributeHookEvent } from 'dompurify';
import { allowedElements, commonAttributes, droppedElements, elementAttributes, inputTypes } from './allowedHtml';
import { isFileAddress, isFragment, isLinkAddress, loadsFiles } from './cleanAddress';
import { cleanDeclarations, cleanDrawingStyles } from './cleanStyles';

declare const cleaned: unique symbol;

/** HTML from `cleanHtml`, the only kind that gets into the page. */
export type CleanHtml = string & { readonly [cleaned]: true };

let purifier: typeof DOMPurify | undefined;

/**
 * Makes HTML from notes, mails and other programs harmless: what is not known to be good goes, and the words stay.
 * DOMPurify parses and walks; the lists and hooks here say what is good.
 */
export function cleanHtml(html: string): CleanHtml {
  purifier ??= createPurifier();
  return purifier.sanitize(html) as CleanHtml;
}

/** An instance of our own: settings and hooks of the shared one would count for every library that uses it. */
function createPurifier(): typeof DOMPurify {
  const created = DOMPurify(window);
  created.setConfig(settings());
  created.addHook('beforeSanitizeElements', cleanElement);
  created.addHook('uponSanitizeAttribute', cleanAttribute);
  return created;
}

function settings(): Config {
  return {
    ALLOWED_TAGS: [...allowedElements.html, ...allowedElements.svg],
    ALLOWED_ATTR: [...commonAttributes, ...elementAttributes.html, ...elementAttributes.svg],
    FORBID_CONTENTS: [...droppedElements],
    CUSTOM_ELEMENT_HANDLING: { tagNameCheck: /^orvu-[a-z-]+$/ },
    // Other programs write the longer texts of their drawings as HTML. Nowhere else in a drawing may any stand.
    HTML_INTEGRATION_POINTS: { foreignobject: true },
    FORCE_BODY: true,
    // `isAllowedAttribute` knows which schemes may stand where.
    ALLOW_UNKNOWN_PROTOCOLS: true,
    ADD_URI_SAFE_ATTR: ['poster'],
    // It would take the ids of headings like "Links" and "Title". `freeForms` and the rule for `name` do its work.
    SANITIZE_DOM: false,
  };
}

function cleanElement(node: Node): void {
  if (node instanceof HTMLBodyElement) freeForms(node);
  else if (node instanceof SVGStyleElement) cleanStyleSheet(node);
  else if (node instanceof HTMLStyleElement || node instanceof HTMLTitleElement) node.remove();
  else if (node instanceof HTMLInputElement && !isAllowedInput(node)) node.remove();
}

function isAllowedInput(input: HTMLInputElement): boolean {
  if (input.hasAttribute('type')) input.type = finalValue(input, 'type');
  return inputTypes.has(input.type);
}

/** DOMPurify trims attributes after the hooks for elements have run: " password" would become a password field. */
function finalValue(element: Element, attribute: string): string {
  return element.getAttribute(attribute)?.trim() ?? '';
}

/** What every element has, or gets from CodeMirror around it. */
const isOwnProperty = (name: string) => name in Element.prototype || /^cm[A-Z]/.test(name);

/**
 * A form answers to the names of its fields before all else: with one called "firstChild" it would hide what it holds, and
 * with "parentNode" nobody would find the way out of it.
 */
function freeForms(root: Element): void {
  for (const field of root.querySelectorAll('button, fieldset, img, input, object, output, select, textarea')) {
    for (const attribute of ['id', 'name']) {
      if (isOwnProperty(finalValue(field, attribute))) field.removeAttribute(attribute);
    }
  }
}

function cleanAttribute(element: Element, attribute: UponSanitizeAttributeHookEvent): void {
  const { attrName: name, attrValue: value } = attribute;
  if (name === 'style') attribute.attrValue = cleanDeclarations(value);
  attribute.keepAttr = name === 'style' ? attribute.attrValue !== '' : isAllowedAttribute(element, name, value);
}

function isAllowedAttribute(element: Element, name: string, value: string): boolean {
  const kind = element instanceof SVGElement ? 'svg' : 'html';
  if (/^(?:data|aria)-[\w.-]+$/.test(name)) return true;
  if (commonAttributes.has(name)) return true;
  if (!elementAttributes[kind].has(name)) return false;
  const tag = element.localName;
  switch (name) {
    case 'href':
    case 'xlink:href':
      if (tag === 'a') return isLinkAddress(value);
      return tag === 'image' ? isFileAddress(value) : isFragment(value);
    case 'src':
    case 'poster':
    case 'action':
      return isFileAddress(value);
    // A picture or a form with a name would take the place of a property of the document.
    case 'name':
      return tag !== 'img' && tag !== 'form';
    default:
      return kind === 'html' || !loadsFiles(value);
  }
}

/** A style sheet counts for the whole page, wherever it stands: only what is meant for its drawing stays. */
function cleanStyleSheet(element: SVGStyleElement): void {
  const drawing = element.closest('svg[id]');
  if (drawing) element.textContent = cleanDrawingStyles(element.textContent, drawing.id);
  else element.remove();
}
