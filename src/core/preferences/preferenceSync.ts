import { stopIfAborted } from '@/core/abort';
import { accountScope } from '@/core/account';
import { request } from '@/core/api';
import type { AppearanceChoice } from '@/design/appearance';
import { getItem, setItem } from '@/platform/storage/secureStore';
import { storedRecord } from '@/platform/storage/storedRecord';
import { accountCode } from '../account';
import {
  DEFAULTS,
  mergePreferences,
  PREFERENCES,
  type PreferenceKey,
  type PreferencesAnswer,
  type SentPreferences,
  type SyncedPreferences,
  sharedChoices,
} from './preferenceMerge';

/** The device's side of a sync pass. */
export interface DevicePreferences {
  read(): Promise<Partial<SyncedPreferences>>;
  /** The look that shows while none is chosen. */
  unchosenLook: string;
  applyCoverAndSounds(taken: Partial<SyncedPreferences>): void;
  applyAppearance(patch: AppearanceChoice): Promise<void>;
}

/** The account whose choices the device holds; marked while it is still to take them over from the server. */
const HOLDER = 'zemb.settings-sync';

const snapshotKey = (userId: string) => `${HOLDER}.${accountCode(userId)}`;

function appearancePatch({ theme, style, locale, textSize }: Partial<SyncedPreferences>): AppearanceChoice {
  const patch: AppearanceChoice = {};
  if (theme !== undefined) patch.look = String(theme);
  if (style !== undefined) patch.style = style as AppearanceChoice['style'];
  if (locale !== undefined) patch.locale = locale === 'ar-SA' ? 'ar' : 'en';
  if (textSize !== undefined) patch.textSize = Number(textSize);
  return patch;
}

let underWay: Promise<unknown> = Promise.resolve();

/** Holds the next pass back until another screen has told the server of a choice: its old value is no news. */
export function syncAfter(telling: Promise<unknown>): void {
  underWay = Promise.allSettled([underWay, telling]);
}

type Step = <T>(work: Promise<T>) => Promise<T>;

/** Waits for a step, then stops when the account has changed meanwhile. */
const stepper =
  (signal: AbortSignal): Step =>
  async (work) => {
    const result = await work;
    stopIfAborted(signal);
    return result;
  };

/** What device and server agreed on last; at the first time, what the account has found on the device. */
async function agreed(userId: string, device: DevicePreferences, step: Step) {
  const snapshot = snapshotKey(userId);
  const stored = await step(storedRecord<Partial<SyncedPreferences>>(snapshot));
  // People may take turns on one device: what the last one chose there is no choice of this one.
  const holder = await step(getItem(HOLDER));
  const isAnothers = holder !== null && holder !== userId;
  const arriving = `${userId} arriving`;
  if (stored && (!isAnothers || holder === arriving)) return { last: stored, isAnothers };
  const found = { ...DEFAULTS, theme: device.unchosenLook, ...(await step(device.read())) };
  const last = { ...found, ...stored, ...sharedChoices(found) };
  await step(setItem(snapshot, JSON.stringify(last)));
  await step(setItem(HOLDER, isAnothers ? arriving : userId));
  return { last, isAnothers };
}

/** Called as soon as somebody is there: what they choose from now on counts as chosen, whenever the first pass comes. */
export function noteFound(userId: string, device: DevicePreferences): void {
  const scope = accountScope(userId);
  if (scope) syncAfter(agreed(userId, device, stepper(scope.signal)));
}

/** One pass for the signed-in user. It ends with the account, so that no choice reaches another one. */
export async function syncPreferences(userId: string, device: DevicePreferences): Promise<void> {
  const scope = accountScope(userId);
  if (!scope) return;
  const { signal } = scope;
  const step = stepper(signal);

  await step(underWay);
  const { last, isAnothers } = await agreed(userId, device, step);
  const snapshot = snapshotKey(userId);

  const answer = await step(request<PreferencesAnswer>(PREFERENCES, { signal }));
  if (answer.userId !== userId) return;
  const mine = await step(device.read());
  if (isAnothers) {
    const [here, theirs] = [sharedChoices(mine), sharedChoices(answer.settings)];
    for (const key of Object.keys(theirs) as PreferenceKey[]) if (here[key] !== last[key]) delete theirs[key];
    device.applyCoverAndSounds(theirs);
    await step(device.applyAppearance(appearancePatch(theirs)));
    for (const choices of [mine, last]) Object.assign(choices, theirs);
    await step(setItem(snapshot, JSON.stringify(last)));
    await step(setItem(HOLDER, userId));
  }

  const { merged, sent, taken } = mergePreferences(mine, answer.settings, last);
  device.applyCoverAndSounds(taken);
  if (Object.keys(sent).length > 0) {
    const body: SentPreferences = { settings: sent };
    // Unheard, it would be sent once more at the next pass, over what another device has chosen since.
    await step(request(PREFERENCES, { method: 'POST', body, signal, again: true, chooses: 'preferences' }));
    // What was chosen here meanwhile is newer than the answer.
    const now = await step(device.read());
    for (const key of Object.keys(taken) as PreferenceKey[]) if (now[key] !== mine[key]) delete taken[key];
  }
  await step(device.applyAppearance(appearancePatch(taken)));
  await setItem(snapshot, JSON.stringify(merged));
}
