import { valueTexts } from '../../bridge/frontmatterValues';
import type { FrontmatterValue } from '../../bridge/records/vault';
import type { FoundType, propertyTypeOf } from '../../state/vault/propertyTypes';

const wholeLink = /^\[\[[^[\]]+\]\]$/;

/** Links are shown as links, also where no property of that name is declared to hold them. */
export function typeWithLinks(
  value: FrontmatterValue,
  { type, declared }: ReturnType<typeof propertyTypeOf>,
): FoundType {
  const linkType = type === 'text' ? 'link' : type === 'list' ? 'links' : null;
  const texts = valueTexts(value);
  return !declared && linkType && texts.length > 0 && texts.every((text) => wholeLink.test(text)) ? linkType : type;
}
