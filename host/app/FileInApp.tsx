import { useLayoutEffect, useRef } from 'preact/hooks';
import { NoticeBlock } from '../../src/shared/blocks/NoticeBlock';
import { baseName } from '../../src/shared/pathParts';
import { download } from './bridge/download';
import { openedRoute } from './currentRoute';
import { tellFailure } from './failures';
import { followFrame } from './framedPage';
import { fileAddress } from './hostRoute';
import { type FileRoute, fileTitle } from './routes';
import { useSession } from './useSession';

/** What the page has no screen for: pages of the vault, which run by themselves, and files of unknown kinds. */
export function FileInApp() {
  const route = openedRoute.value;
  if (!route || route.kind === 'screen') return null;
  return <ShownFile key={route.path} {...route} />;
}

function ShownFile({ kind, path }: FileRoute) {
  const session = useSession();
  const address = session && fileAddress(session, path);
  const name = baseName(path);
  if (!address) return null;
  if (kind === 'page') return <VaultPage path={path} address={address} />;
  const button = (
    <button type="button" class="orvu-btn" onClick={() => saveFile(address, name).catch(tellFailure)}>
      Download
    </button>
  );
  return (
    <NoticeBlock
      icon="file-down"
      title={fileTitle(path)}
      body="There is no screen for this kind of file."
      actions={button}
    />
  );
}

/** In an origin of its own, whose scripts reach neither the app nor the host, nor any other file. */
function VaultPage({ path, address }: { readonly path: string; readonly address: string }) {
  const frame = useRef<HTMLIFrameElement>(null);
  useLayoutEffect(() => (frame.current ? followFrame(frame.current, path) : undefined), [path]);
  return (
    <iframe
      ref={frame}
      allow="clipboard-write *"
      title={baseName(path)}
      src={address}
      sandbox="allow-scripts allow-forms allow-popups"
    />
  );
}

/** A link to the file would open it: browsers keep the promise of `download` only for the page's own origin. */
async function saveFile(address: string, name: string): Promise<void> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`${name} can't be read`);
  download(name, await response.blob());
}
