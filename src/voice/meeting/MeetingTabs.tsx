import { keepWriting } from '../../shared/focus';

const tabLabels = { notes: 'Notes', transcript: 'Transcript', moments: 'Moments', ask: 'Ask' } as const;

export type MeetingTab = keyof typeof tabLabels;

/** What the rail can show. */
export const railTabs = ['transcript', 'moments', 'ask'] as const;

interface MeetingTabsProps {
  readonly tabs: readonly MeetingTab[];
  readonly tab: MeetingTab;
  readonly setTab: (tab: MeetingTab) => void;
}

/** The row of tabs under the header, or in the rail where that stands beside the note. */
export function MeetingTabs({ tabs, tab, setTab }: MeetingTabsProps) {
  return (
    <div class="orvu-voice-tabs" role="tablist" onMouseDown={keepWriting}>
      {tabs.map((id) => (
        <button key={id} type="button" role="tab" aria-selected={id === tab} onClick={() => setTab(id)}>
          {tabLabels[id]}
        </button>
      ))}
    </div>
  );
}
