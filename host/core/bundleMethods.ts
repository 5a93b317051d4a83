import type { BundleCalls } from '../../src/bridge/records/device';
import { toBase64 } from './base64';
import { notFound } from './failures';
import type { Answers, MethodTable } from './host';
import type { HostContext } from './hostContext';
import { checkedFilePath } from './vaultPath';

/** Files that the app ships beside the page. Their paths follow the same rule as those of the vault. */
export function bundleMethods({ options }: HostContext): MethodTable {
  return {
    'host.readBundleFile'(path: string): string {
      checkedFilePath(path);
      const bytes = options.bundleFile?.(path);
      if (!bytes) throw notFound(path);
      return toBase64(bytes);
    },
  } satisfies Answers<BundleCalls>;
}
