import { useRef } from 'preact/hooks';
import { valueText } from '../../bridge/frontmatterValues';
import { readMeta } from '../../bridge/indexLookups';
import type { NoteMeta, PropertyValue } from '../../bridge/records/vault';
import { shortenMiddle } from '../../shared/text/shortenMiddle';
import { toast } from '../../shared/toast/toast';
import { currentNoteMeta } from '../../state/vault/currentNoteMeta';

const textIn = (meta: NoteMeta | null, key: string) => valueText(meta?.frontmatter[key] ?? { t: 'null' });

/**
 * For a field whose text goes into a property when it is left. Over what others have written there since the typing
 * began, only Enter puts it, once that was told.
 */
export function useTypedOver(path: string, key: string) {
  /** What the property held when the typing began, and what others were last said to have made of it. */
  const typing = useRef<{ readonly before: string; told?: string; dismiss?: () => void } | null>(null);
  return {
    isTyped: () => typing.current !== null,
    begin(): void {
      typing.current ??= { before: textIn(currentNoteMeta(path), key) };
    },
    end(): void {
      typing.current = null;
    },
    /** When not, this is told, and `discard` offered. */
    mayWrite(value: PropertyValue, isEntered: boolean, discard: () => void): boolean {
      // Not as it was drawn: news may be late, and a value of another type gets another field. While the page goes away, the
      // host may have no time to answer.
      const meta = readMeta(path) ?? currentNoteMeta(path);
      const now = textIn(meta, key);
      if (!meta || !typing.current || now === typing.current.before || now === String(value ?? '')) return true;
      if (isEntered && now === typing.current.told) {
        typing.current.dismiss?.();
        return true;
      }
      typing.current.told = now;
      const change = now ? `changed ${key} to “${shortenMiddle(now)}”` : `emptied ${key}`;
      const text = `Others have ${change}. Press Enter in its field to write your text over it.`;
      typing.current.dismiss = toast(text, { label: 'Discard', run: discard }, 'error');
      return false;
    },
  };
}
