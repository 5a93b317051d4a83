import { isFiniteNumber } from '../../shared/recordRules';
import {
  defaultPreferences,
  type PreferenceKey,
  type PreferenceRow,
  type Preferences,
  preferenceKeys,
  preferenceTable,
} from './preferenceTable';
import { normaliseRibbonItems, offeredRibbonActions } from './ribbonSettings';

type Stored = Readonly<Record<string, unknown>>;

/** The complete settings of a stored record. What can't be used takes its default; unknown keys are left out. */
export function normalisePreferences(stored: Stored): Preferences {
  const current = revised(stored);
  return Object.fromEntries(preferenceKeys.map((key) => [key, normalisePreference(key, current[key])])) as Preferences;
}

/** The valid value of one setting. */
export function normalisePreference(key: PreferenceKey, stored: unknown): unknown {
  const { rule, fallback } = preferenceTable[key] as PreferenceRow<unknown>;
  return rule(stored, fallback);
}

/** A record of an earlier version as this version would have stored it. */
function revised(stored: Stored): Stored {
  const peekFallback = stored.folderHoverCard === false ? 'off' : defaultPreferences.folderPeek;
  return {
    ...stored,
    propertiesPlacement:
      propertiesRevisionOf(stored) < 2 && stored.propertiesPlacement === 'sidebar'
        ? 'both'
        : stored.propertiesPlacement,
    folderPeek: preferenceTable.folderPeek.rule(stored.folderPeek, peekFallback),
    ribbonItems: normaliseRibbonItems(
      stored.ribbonItems,
      defaultPreferences.ribbonItems,
      offeredRibbonActions(stored),
      stored.ribbonRevision,
    ),
  };
}

export function propertiesRevisionOf(stored: Stored): number {
  return isFiniteNumber(stored.propertiesRevision) ? stored.propertiesRevision : 1;
}
