import { useEffect, useState } from 'preact/hooks';
import type { InitOptions } from '../../src/bridge/records/page';
import { tellFailure } from './failures';
import { hostSession } from './hostRoute';

/** The connection of this window, once it is open. */
export function useSession(): InitOptions | undefined {
  const [session, setSession] = useState<InitOptions>();
  useEffect(() => void hostSession().then(setSession, tellFailure), []);
  return session;
}
