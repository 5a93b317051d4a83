/*
 * Answers a request for a link preview from the records in a vault file, and gives an error record
 * for an address that has none.
 */
import type { LinkPreview, LinkPreviewRequests } from '../../src/bridge/records/linkPreview';
import type { Answers, Json, MethodTable } from './host';
import type { HostContext } from './hostContext';
import { isObject, type JsonObject, settingsFile } from './settingsFile';

/** What stands behind web addresses. This host never goes to the network: it knows what the vault keeps of them. */
export function linkPreviewMethods({ vault }: HostContext): MethodTable {
  const kept = settingsFile(vault, '.orvu/link-previews.json', (previews) => previews);
  return {
    'host.linkPreview': (url: string): LinkPreview => {
      // Only the file's own keys count, so an address such as "constructor" doesn't find what
      // objects inherit.
      const known = Object.hasOwn(kept(), url) ? kept()[url] : undefined;
      return isObject(known) ? previewOf(url, known) : previewOf(url, { status: 'error' });
    },
  } satisfies Answers<unknown, LinkPreviewRequests>;
}

/**
 * Text fields that are missing or of another type become null. A stored record without a status
 * counts as 'ok', while an unknown address comes in with 'error'.
 */
function previewOf(url: string, record: JsonObject): LinkPreview {
  return {
    url,
    title: textOrNull(record.title),
    description: textOrNull(record.description),
    siteName: textOrNull(record.siteName),
    iconPath: textOrNull(record.iconPath),
    cardPath: textOrNull(record.cardPath),
    status: textOrNull(record.status) ?? 'ok',
  };
}

function textOrNull(value: Json | undefined): string | null {
  return typeof value === 'string' ? value : null;
}
