/*
 * Shows the small building blocks that stand inside panes and panels, each in the states it can
 * take. The samples hold no state: markup and props are fixed, and buttons either have no handler
 * or an empty one, so a press changes nothing. Some blocks are components, while chips, badges and
 * skeletons are plain elements that get their look from class names alone. The list can stand
 * above the samples because function declarations are hoisted.
 */
import { Avatar } from '../../../../src/shared/blocks/Avatar';
import { NoticeBlock } from '../../../../src/shared/blocks/NoticeBlock';
import { PanelSection } from '../../../../src/shared/blocks/PanelSection';
import { TrustBadge, TrustDetails, type TrustKind, trustKinds } from '../../../../src/shared/blocks/TrustBadge';
import { ValueChip } from '../../../../src/shared/blocks/ValueChip';
import { Icon } from '../../../../src/shared/icons/Icon';
import { chipHue } from '../../../../src/shared/text/textHues';
import type { GallerySection } from '../section';

export const blockSections: readonly GallerySection[] = [
  { title: 'Chips', Samples: Chips },
  { title: 'Badges', Samples: Badges },
  { title: 'People', Samples: People },
  { title: 'How safe something is', Samples: Trust },
  { title: 'Panel section', Samples: Panel },
  { title: 'Waiting', Samples: Waiting },
  { title: 'Nothing to show', Samples: Empty },
];

/**
 * `All` is the pressed filter because its name is compared here, not because anything was chosen.
 * The tags get their hue from their own text, so the same tag has the same colour on each render.
 * The long label takes its hue from a shorter word, which shows that label and hue are
 * independent, and its length tests how a chip copes with little room.
 */
function Chips() {
  return (
    <>
      <div class="gallery-row">
        {['All', 'Unread', 'Starred'].map((filter) => (
          <button key={filter} type="button" class="orvu-chip" aria-pressed={filter === 'All'}>
            <span class="orvu-chip-label">{filter}</span>
          </button>
        ))}
        <span class="orvu-chip is-invalid">
          <span class="orvu-chip-label">Not a date</span>
        </span>
        <span class="orvu-chip">
          <span class="orvu-chip-label">Priya</span>
          <button type="button" class="orvu-chip-remove" aria-label="Remove Priya">
            <Icon name="x" />
          </button>
        </span>
      </div>
      <div class="gallery-row">
        {['garden', 'trip', 'kitchen', 'hut', 'soup', 'seeds'].map((tag) => (
          <ValueChip key={tag} label={tag} hue={chipHue(tag)} />
        ))}
        <ValueChip label="14 October" icon="calendar" />
        <ValueChip label="What the neighbours grow on the sunny side of the fence" hue={chipHue('neighbours')} />
      </div>
    </>
  );
}

/**
 * The plain badge carries the base class alone; the others add one `mod-` class for their tone.
 * The count adds `orvu-tnum` as well.
 */
function Badges() {
  return (
    <div class="gallery-row">
      <span class="orvu-badge">Draft</span>
      <span class="orvu-badge mod-accent">Shared</span>
      <span class="orvu-badge mod-success">Sent</span>
      <span class="orvu-badge mod-warning">Pending</span>
      <span class="orvu-badge mod-danger">Failed</span>
      <span class="orvu-badge mod-count orvu-tnum">12</span>
    </div>
  );
}

/**
 * The avatars go from full to bare: a name with a state, a name with `editing`, an address without
 * a name, and at last an id with nothing else. The stack repeats the ids `ines` and `tomas` at
 * another size, so the same person can be compared in both places.
 */
function People() {
  return (
    <div class="gallery-row">
      <Avatar id="ines" name="Ines" size={40} state="active" />
      <Avatar id="tomas" name="Tomas Berg" size={40} state="idle" />
      <Avatar id="greta" name="Greta Lund" size={28} editing />
      <Avatar id="mira" email="mira.oak@hut.example" size={28} />
      <Avatar id="nobody" />
      <span class="orvu-spacer" />
      <span class="orvu-avatar-stack">
        <Avatar id="ines" name="Ines" size={28} />
        <Avatar id="tomas" name="Tomas Berg" size={28} />
        <Avatar id="priya" name="Priya Nair" size={28} state="active" />
      </span>
    </div>
  );
}

/**
 * The badges come from the keys of `trustKinds`, so a kind added there appears here without a
 * change. The cast is needed because `Object.keys` is typed as returning plain strings.
 */
function Trust() {
  return (
    <>
      <div class="gallery-row">
        {(Object.keys(trustKinds) as TrustKind[]).map((kind) => (
          <TrustBadge key={kind} kind={kind} />
        ))}
        <TrustBadge kind="e2ee" compact />
      </div>
      <div class="gallery-row">
        <TrustDetails kind="e2ee" />
      </div>
    </>
  );
}

/**
 * The first section has a count and an action, the second has neither and is disabled, though it
 * still gets children.
 */
function Panel() {
  return (
    <>
      <PanelSection label="Backlinks" count={3} action={{ icon: 'plus', label: 'Link a note', onClick: () => {} }}>
        Soil notes, Seed box, Beds next year
      </PanelSection>
      <PanelSection label="Border" disabled>
        Not for cards without one
      </PanelSection>
    </>
  );
}

/**
 * The bars have no content, so their width has to be set here. Three different widths make them
 * look like lines of text.
 */
function Waiting() {
  return (
    <div class="gallery-stack">
      <span class="orvu-skeleton" style={{ width: '62%' }} />
      <span class="orvu-skeleton" style={{ width: '88%' }} />
      <span class="orvu-skeleton" style={{ width: '44%' }} />
    </div>
  );
}

function Empty() {
  return (
    <NoticeBlock
      icon="list-checks"
      title="Nothing here"
      body="Nothing is due or scheduled for today."
      actions={
        <button type="button" class="orvu-btn">
          <span>New task</span>
        </button>
      }
    />
  );
}
