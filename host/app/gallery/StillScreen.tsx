import type { ComponentChildren } from 'preact';

/** A small screen on which an overlay lies still: it takes no focus and no press. */
export function StillScreen({ height, children }: { readonly height: number; readonly children: ComponentChildren }) {
  return (
    <div class="gallery-screen" style={{ height: `${height / 16}rem` }} inert>
      {children}
    </div>
  );
}
