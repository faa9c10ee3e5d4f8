import { useEffect, useRef } from 'react';
import {
  chosenAppSwitches,
  setAllAppHaptics,
  setAllAppSounds,
  useSoundHapticPrefs,
} from '@/core/audio/sounds';
import { useSession } from '@/core/session';
import { useAppearance } from '@/design/appearance';
import { onActiveChange } from '@/platform/system/appState';
import {
  chosenHeroMark,
  chosenHeroWords,
  setHeroMark,
  setHeroWords,
  useHeroMark,
  useHeroWords,
} from './heroMarks';
import { type DevicePreferences, syncPreferences } from './preferenceSync';

/** How long a choice may still change before it is sent. */
const SETTLE_TIME = 1000;

/** Keeps the account's choices alike on all its phones. Draws nothing. */
export function SettingsSync() {
  const { userId } = useSession();
  const { chosen, applySynced } = useAppearance();
  const { look, style, locale, textSize } = chosen;
  const mark = useHeroMark();
  const words = useHeroWords();
  const switches = useSoundHapticPrefs();
  const running = useRef(false);

  const device: DevicePreferences = {
    async read() {
      const app = await chosenAppSwitches();
      return {
        theme: look,
        style,
        locale: locale && (locale === 'ar' ? 'ar-SA' : 'en'),
        textSize,
        coverMark: await chosenHeroMark(),
        coverWords: await chosenHeroWords(),
        appSounds: app?.sounds,
        appHaptics: app?.haptics,
      };
    },
    applyCoverAndSounds({ coverMark, coverWords, appSounds, appHaptics }) {
      if (coverMark !== undefined) setHeroMark(coverMark);
      if (coverWords !== undefined) setHeroWords(!!coverWords);
      if (appSounds !== undefined) setAllAppSounds(!!appSounds);
      if (appHaptics !== undefined) setAllAppHaptics(!!appHaptics);
    },
    applyAppearance: applySynced,
  };
  const pass = async () => {
    if (!userId || running.current) return;
    running.current = true;
    // A failed pass leaves the old snapshot, and the next one compares again.
    await syncPreferences(userId, device).catch(() => {});
    running.current = false;
  };
  const latest = useRef(pass);
  latest.current = pass;

  // biome-ignore lint/correctness/useExhaustiveDependencies: these are the choices whose changes are sent
  useEffect(() => {
    const timer = setTimeout(() => latest.current(), SETTLE_TIME);
    return () => clearTimeout(timer);
  }, [userId, look, style, locale, textSize, mark, words, switches]);

  useEffect(
    () =>
      onActiveChange((active) => {
        if (active) void latest.current();
      }),
    [],
  );
  return null;
}
