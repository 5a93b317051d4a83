import { NoticeBlock } from '../../src/shared/blocks/NoticeBlock';
import { baseName } from '../../src/shared/pathParts';
import { fileAddress } from './hostRoute';
import { openPlace } from './openPlace';
import type { FilePlace } from './places';
import { useSession } from './useSession';

/** What the page has no screen for: pages of the vault, which run by themselves, and files of unknown kinds. */
export function FileInApp() {
  const place = openPlace.value;
  if (!place || place.kind === 'screen') return null;
  return <ShownFile key={place.path} {...place} />;
}

function ShownFile({ kind, path }: FilePlace) {
  const session = useSession();
  const address = session && fileAddress(session, path);
  const name = baseName(path);
  if (!address) return null;
  if (kind === 'page') {
    // Another origin than ours, whose scripts reach neither the app nor the host.
    return (
      <iframe
        allow="clipboard-write"
        title={name}
        src={address}
        sandbox="allow-scripts allow-same-origin allow-forms allow-popups"
      />
    );
  }
  const download = (
    <a class="orvu-btn" href={address} download={name} target="_blank" rel="noreferrer">
      Download
    </a>
  );
  return (
    <NoticeBlock icon="file-down" title={name} body="There is no screen for this kind of file." actions={download} />
  );
}
