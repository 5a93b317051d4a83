import type { ComponentType } from 'preact';
import { useLayoutEffect, useState } from 'preact/hooks';
import { errorText } from '../bridge/hostErrors';
import { NoticeBlock } from '../shared/blocks/NoticeBlock';
import type { Surface } from './surfaces';

/** What every screen is given. */
export interface ScreenProps {
  readonly leafId: string;
  /** The surface it was mounted as. */
  readonly surface: Surface;
  /** A path, or the key of a list where the surface shows one. */
  readonly target: string;
  /** What `viewState` answered when this was left, or null. */
  readonly initialView: unknown;
}

/** Fetches the script of a screen. */
export type LoadScreen = () => Promise<ComponentType<ScreenProps>>;

const loadedScreens = new Map<LoadScreen, ComponentType<ScreenProps>>();

/** Fetches a screen's script, so that it can be drawn at once. */
export async function fetchScreen(load: LoadScreen): Promise<void> {
  const screen = await load();
  // Another component in its place would draw an open screen anew, and what is being typed there would be lost.
  if (!loadedScreens.has(load)) loadedScreens.set(load, screen);
}

/** Draws a screen as soon as its script is there. */
export function Screen({ load, ...props }: ScreenProps & { readonly load: LoadScreen }) {
  const [failure, setFailure] = useState<string | null>(null);
  const [, setLoaded] = useState(false);
  const Loaded = loadedScreens.get(load);
  useLayoutEffect(() => {
    if (loadedScreens.has(load)) return;
    fetchScreen(load).then(
      () => setLoaded(true),
      (error: unknown) => setFailure(errorText(error)),
    );
  }, [load]);
  if (Loaded) return <Loaded {...props} />;
  return failure && <NoticeBlock icon="circle-alert" title="This screen did not load" body={failure} />;
}
