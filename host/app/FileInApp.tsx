import { NoticeBlock } from '../../src/shared/blocks/NoticeBlock';
import { baseName } from '../../src/shared/pathParts';
import { download } from './bridge/download';
import { currentRoute } from './currentRoute';
import { tellFailure } from './failures';
import { fileAddress } from './hostRoute';
import type { FileRoute } from './routes';
import { useSession } from './useSession';

/** What the page has no screen for: pages of the vault, which run by themselves, and files of unknown kinds. */
export function FileInApp() {
  const route = currentRoute.value;
  if (!route || route.kind === 'screen') return null;
  return <ShownFile key={route.path} {...route} />;
}

function ShownFile({ kind, path }: FileRoute) {
  const session = useSession();
  const address = session && fileAddress(session, path);
  const name = baseName(path);
  if (!address) return null;
  if (kind === 'page') {
    // An origin of its own, whose scripts reach neither the app nor the host, nor any other file.
    return (
      <iframe allow="clipboard-write *" title={name} src={address} sandbox="allow-scripts allow-forms allow-popups" />
    );
  }
  const button = (
    <button type="button" class="orvu-btn" onClick={() => saveFile(address, name).catch(tellFailure)}>
      Download
    </button>
  );
  return (
    <NoticeBlock icon="file-down" title={name} body="There is no screen for this kind of file." actions={button} />
  );
}

/** A link to the file would open it: browsers keep the promise of `download` only for the page's own origin. */
async function saveFile(address: string, name: string): Promise<void> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`${name} can't be read`);
  download(name, await response.blob());
}
