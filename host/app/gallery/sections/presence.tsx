/*
 * Shows who else is on a note: a stack of people, and a selection with the caret of its owner. The
 * people are fixed records made when the module loads, while the caret is an editor widget whose
 * DOM is placed into the Preact tree by hand.
 */
import { PeerCaretWidget } from '../../../../src/live/coedit/PeerCaretWidget';
import { PresenceStack } from '../../../../src/live/presence/PresenceStack';
import type { Peer } from '../../../../src/live/presence/presentPeople';
import { userHue } from '../../../../src/shared/text/textHues';
import type { GallerySection } from '../section';

/**
 * The index picks the state: the first person is editing, the third is idle, and all but the first
 * are viewing. The name doubles as account and connection id, so names must differ.
 */
const people = ['Ines', 'Tomas', 'Priya', 'Mira', 'Osman'].map(
  (name, index): Peer => ({
    account_id: name,
    name,
    mode: index === 0 ? 'editing' : 'viewing',
    idle: index === 2,
    path: null,
    local: null,
    room: 'gallery',
    conn: name,
    openedAt: Date.now(),
    ts: 0,
    seen: 0,
  }),
);

function PeerSelection() {
  const hue = userHue('Tomas');
  // The ref is a new function on each render and so runs again each time; replacing the children
  // keeps it at one caret. On unmounting it gets null, which the optional call lets pass.
  return (
    <p>
      Somebody else has selected{' '}
      <span class="orvu-peer-sel" style={{ '--orvu-presence-h': hue }}>
        these words
      </span>
      <span ref={(place) => place?.replaceChildren(new PeerCaretWidget(hue, 'Tomas', true).toDOM())} />.
    </p>
  );
}

function People() {
  return (
    <div class="orvu-note-presence">
      <PresenceStack people={people} follow={false} />
    </div>
  );
}

export const presenceSections: readonly GallerySection[] = [
  { title: 'People on a note', Samples: People },
  { title: 'The caret of somebody else', Samples: PeerSelection },
];
