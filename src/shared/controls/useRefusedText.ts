import type { RefObject } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { offerToCopy } from '../copyToClipboard';

/** Where a field notes the text that was refused, "" for none. When the field goes, that can still be copied. */
export function useRefusedText(): RefObject<string> {
  const refused = useRef('');
  useLayoutEffect(() => () => void (refused.current && offerToCopy(refused.current)), []);
  return refused;
}
