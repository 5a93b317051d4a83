import { effect } from '@preact/signals';
import { readPropertySurvey, readReservedProperties } from '../../bridge/indexLookups';
import type { PropertyType, ReservedProperty } from '../../bridge/records/schema';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultTree } from '../../bridge/vaultTree';
import { toast } from '../../shared/toast/toast';
import { withFallback } from '../../shared/withFallback';
import { patchUserState, userState } from '../userState';
import { cacheUntilChange } from './cacheUntilChange';
import { propertyTypeRevision } from './revisions';

/** The property that says what a note is. */
export const reservedTypeKey = 'type';

let reserved: readonly ReservedProperty[] | null = null;

/** The properties that mean something to the app. Empty while the host can't say. */
function cachedReservedProperties(): readonly ReservedProperty[] {
  reserved ??= withFallback(readReservedProperties, null);
  return reserved ?? [];
}

/** The entry of "type" among them. */
export function reservedTypeProperty(): ReservedProperty | undefined {
  return cachedReservedProperties().find(({ key }) => key === reservedTypeKey);
}

interface DeclaredType {
  readonly valueType: PropertyType;
  readonly options: readonly string[];
}

const declarationOf = cacheUntilChange(
  (key): DeclaredType | null => {
    const { properties } = vaultStore().schema();
    const spec = Object.hasOwn(properties, key) ? properties[key] : undefined;
    return spec ? { valueType: spec.type, options: spec.options ?? [] } : null;
  },
  () => propertyTypeRevision.value,
);

/** How the vault declares a property; null when it doesn't. Follows `propertyTypeRevision`. */
export function declaredPropertyType(key: string): DeclaredType | null {
  propertyTypeRevision.value;
  return withFallback(() => declarationOf(key), null);
}

/** Whether "type" has its usual meaning: false when the vault has declared it as something of its own. */
export function typePropertyUsable(): boolean {
  const property = reservedTypeProperty();
  return !property || reservedState(property, false) !== 'kept';
}

/** Undeclared: "conflict" when notes use the key, else "available". Declared: "adopted" as reserved, else "kept". */
type ReservedState = 'conflict' | 'available' | 'adopted' | 'kept';

/** How a reserved property gets on with the vault; `used` says whether any note has it. */
function reservedState({ key, valueType }: ReservedProperty, used: boolean): ReservedState {
  const declared = declaredPropertyType(key);
  if (!declared) return used ? 'conflict' : 'available';
  return declared.valueType === valueType ? 'adopted' : 'kept';
}

/** How many notes use a property, with the first `limit` of them; null when the host can't say. */
function surveyProperty(key: string, limit: number) {
  return withFallback(() => readPropertySurvey(key, limit), null);
}

/** Tells of reserved properties that notes use undeclared; of each only once for a user and vault. */
export function reservedPropertyNotice(): void {
  const noticed = userState().reservedNoticed;
  const keys = cachedReservedProperties()
    .filter(({ key }) => !noticed.includes(key) && (surveyProperty(key, 0)?.total ?? 0) > 0)
    .filter((property) => reservedState(property, true) === 'conflict')
    .map(({ key }) => key);
  if (keys.length === 0) return;
  patchUserState({ reservedNoticed: [...noticed, ...keys] });
  const names = keys.map((key) => `\`${key}\``).join(', ');
  toast(
    `${names} is a reserved property and your notes already use it. Settings › Properties shows how it is used and what to do about it.`,
  );
}

/** Gives that notice once the vault has shown its files. */
export function startReservedPropertyNotice(): void {
  let isScheduled = false;
  effect(() => {
    if (isScheduled || vaultTree.value.length === 0) return;
    isScheduled = true;
    setTimeout(reservedPropertyNotice);
  });
}
