import { useEffect, useState } from 'react';
import {
  chosenAppSwitches,
  setAllAppHaptics,
  setAllAppSounds,
  useSoundHapticPrefs,
} from '@/core/audio/sounds';
import { joined } from '@/core/joined';
import { useLatest } from '@/core/latest';
import { useSession } from '@/core/session';
import { chosenAppearance, useAppearance } from '@/design/appearance';
import { onActiveChange } from '@/platform/system/appState';
import {
  chosenHeroMark,
  chosenHeroWords,
  setHeroMark,
  setHeroWords,
  useHeroMark,
  useHeroWords,
} from './heroMarks';
import type { SyncedPreferences } from './preferenceMerge';
import { type DevicePreferences, noteFound, syncPreferences } from './preferenceSync';

/** How long a choice may still change before it is sent. */
const SETTLE_TIME = 1000;

function applyCoverAndSounds({ coverMark, coverWords, appSounds, appHaptics }: Partial<SyncedPreferences>) {
  if (coverMark !== undefined) setHeroMark(coverMark);
  if (coverWords !== undefined) setHeroWords(!!coverWords);
  if (appSounds !== undefined) setAllAppSounds(!!appSounds);
  if (appHaptics !== undefined) setAllAppHaptics(!!appHaptics);
}

/** Keeps the account's choices alike on all its phones. Draws nothing. */
export function SettingsSync() {
  const { userId } = useSession();
  const appearance = useAppearance();
  const { look, style, locale, textSize } = appearance.chosen;
  const mark = useHeroMark();
  const words = useHeroWords();
  const switches = useSoundHapticPrefs();

  const read = useLatest(async (): Promise<Partial<SyncedPreferences>> => {
    const chosen = await chosenAppearance();
    const app = await chosenAppSwitches();
    return {
      theme: chosen.look,
      style: chosen.style,
      locale: chosen.locale && (chosen.locale === 'ar' ? 'ar-SA' : 'en'),
      textSize: chosen.textSize,
      coverMark: await chosenHeroMark(),
      coverWords: await chosenHeroWords(),
      appSounds: app?.sounds,
      appHaptics: app?.haptics,
    };
  });
  const device = (): DevicePreferences => ({
    read,
    unchosenLook: appearance.look,
    applyCoverAndSounds,
    applyAppearance: appearance.applySynced,
  });
  const sync = useLatest(async () => {
    // After a failure the old snapshot stands, and the next pass compares again.
    if (userId) await syncPreferences(userId, device()).catch(() => {});
  });
  // A choice made while a pass runs needs one more.
  const [pass] = useState(() => joined(sync).afresh);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for everybody who arrives
  useEffect(() => {
    if (userId) noteFound(userId, device());
  }, [userId]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: these are the choices whose changes are sent
  useEffect(() => {
    const timer = setTimeout(pass, SETTLE_TIME);
    return () => clearTimeout(timer);
  }, [userId, look, style, locale, textSize, mark, words, switches]);

  useEffect(() => onActiveChange((active) => void (active && pass())), [pass]);
  return null;
}
