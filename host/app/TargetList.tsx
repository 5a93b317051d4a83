import { openVisit } from './currentRoute';
import { ListBar, type ListBarProps } from './ListBar';
import type { Visit } from './routes';
import { moveByKey } from './rowKeys';
import { SnapshotIcon } from './SnapshotIcon';

/** A row that opens something. */
export interface Target extends Visit {
  readonly label: string;
  readonly icon: string;
  /** Colours the icon. */
  readonly hue?: number | null;
  /** Shown unless it is 0. */
  readonly count?: number | null;
}

export interface TargetSection {
  readonly title: string | null;
  readonly targets: readonly Target[];
}

interface TargetListProps extends ListBarProps {
  readonly sections: readonly TargetSection[];
  /** One quiet line below the title. */
  readonly remark?: string | undefined;
}

/** A whole tab that lists the targets of its area. Empty sections are left out; children stand below the last. */
export function TargetList({ sections, remark, children, ...bar }: TargetListProps) {
  return (
    <nav class="orvu-scroll phone-list" aria-label={bar.title} onKeyDown={moveByKey}>
      <ListBar {...bar} />
      {remark && <p class="phone-remark">{remark}</p>}
      {sections
        .filter(({ targets }) => targets.length > 0)
        .map(({ title, targets }) => (
          <section key={title}>
            {title && <h2 class="phone-section-head">{title}</h2>}
            {targets.map((target) => (
              <TargetRow key={`${target.kind} ${target.target}`} {...target} />
            ))}
          </section>
        ))}
      {children}
    </nav>
  );
}

function TargetRow({ target, kind, label, icon, hue = null, count }: Target) {
  return (
    <button
      type="button"
      class={hue === null ? 'orvu-list-row' : 'orvu-list-row phone-hued'}
      style={{ '--h': hue }}
      onClick={() => openVisit({ target, kind })}
    >
      <SnapshotIcon value={icon} />
      <span class="orvu-row-label" dir="auto">
        {label}
      </span>
      {count ? <span class="orvu-tnum">{count}</span> : null}
    </button>
  );
}
