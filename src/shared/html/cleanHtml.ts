import { allowedElements, commonAttributes, droppedElements, elementAttributes, inputTypes } from './allowedHtml';
import { isFileAddress, isFragment, isLinkAddress } from './cleanAddress';
import { cleanDeclarations, cleanDrawingStyles, loadsFiles } from './cleanStyles';

declare const cleaned: unique symbol;

/** HTML from `cleanHtml`, the only kind that gets into the page. */
export type CleanHtml = string & { readonly [cleaned]: true };

const maxPasses = 10;

/**
 * Makes HTML from notes, mails and other programs harmless: what is not known to be good goes, and the words stay. The
 * text that is returned was itself parsed and found clean, so nothing can come to life by being parsed once more.
 */
export function cleanHtml(html: string): CleanHtml {
  const root = document.implementation.createHTMLDocument('').createElement('div');
  let text = html;
  for (let pass = 0; pass < maxPasses; pass += 1) {
    root.innerHTML = text;
    const before = root.innerHTML;
    freeForms(root);
    cleanChildren(root);
    const after = root.innerHTML;
    if (after === before) return text as CleanHtml;
    text = after;
  }
  root.textContent = `${root.textContent}`;
  return root.innerHTML as CleanHtml;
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
      if (isOwnProperty(field.getAttribute(attribute) ?? '')) field.removeAttribute(attribute);
    }
  }
}

function cleanChildren(parent: Element): void {
  for (let node = parent.firstChild; node; ) node = cleanNode(node);
}

/** Answers the node to clean next: the first child of an element that leaves its content behind, else what follows. */
function cleanNode(node: ChildNode): ChildNode | null {
  if (node instanceof Text) return node.nextSibling;
  if (!(node instanceof Element)) return remove(node);
  const kind = kindOf(node);
  if (kind && isAllowedElement(node, kind)) {
    cleanAttributes(node, kind);
    cleanChildren(node);
    if (node instanceof SVGStyleElement) cleanStyleSheet(node);
    return node.nextSibling;
  }
  return droppedElements.has(node.localName.toLowerCase()) ? remove(node) : unwrap(node);
}

function remove(node: ChildNode): ChildNode | null {
  const next = node.nextSibling;
  node.remove();
  return next;
}

function unwrap(element: Element): ChildNode | null {
  const first = element.firstChild;
  while (element.firstChild) element.before(element.firstChild);
  const next = remove(element);
  return first ?? next;
}

type Kind = 'html' | 'svg';

function kindOf(element: Element): Kind | null {
  if (element.namespaceURI === 'http://www.w3.org/1999/xhtml') return 'html';
  return element.namespaceURI === 'http://www.w3.org/2000/svg' ? 'svg' : null;
}

function isAllowedElement(element: Element, kind: Kind): boolean {
  const name = element.localName.toLowerCase();
  if (element instanceof SVGStyleElement) return element.closest('svg[id]') !== null;
  if (kind === 'svg') return allowedElements.svg.has(name);
  // Other programs write the longer texts of their drawings as HTML. Nowhere else in a drawing may any stand.
  const { parentElement: parent } = element;
  if (parent instanceof SVGElement && !(parent instanceof SVGForeignObjectElement)) return false;
  if (element instanceof HTMLInputElement) return inputTypes.has(element.type);
  return allowedElements.html.has(name) || /^orvu-[a-z-]+$/.test(name);
}

function cleanAttributes(element: Element, kind: Kind): void {
  for (const { name, value } of [...element.attributes]) {
    if (!isAllowedAttribute(element, kind, name.toLowerCase(), value)) element.removeAttribute(name);
    else if (name === 'style') setOrRemove(element, name, cleanDeclarations(value));
  }
}

function isAllowedAttribute(element: Element, kind: Kind, name: string, value: string): boolean {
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

function setOrRemove(element: Element, name: string, value: string): void {
  if (value) element.setAttribute(name, value);
  else element.removeAttribute(name);
}

/** A style sheet counts for the whole page, wherever it stands: only what is meant for its drawing stays. */
function cleanStyleSheet(element: SVGStyleElement): void {
  element.textContent = cleanDrawingStyles(element.textContent, element.closest('svg[id]')?.id ?? '');
}
