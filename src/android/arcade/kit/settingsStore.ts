import { storedValue } from '@/core/data/storedValue';
import { vibrate } from '@/platform/touch/haptics';

/** One record for the phone, whoever is signed in. */
export interface ArcadeSettings {
  sounds: boolean;
  haptics: boolean;
  /** Zemb Dice moves by itself when every choice comes to the same. */
  autoMove: boolean;
  keepAwake: boolean;
  reducedMotion: boolean;
}

const DEFAULTS: ArcadeSettings = {
  sounds: true,
  haptics: true,
  autoMove: true,
  keepAwake: true,
  reducedMotion: false,
};

const stored = storedValue<ArcadeSettings>('zemb.arcade.settings.v1', {
  fallback: DEFAULTS,
  parse: (text) => ({ ...DEFAULTS, ...JSON.parse(text) }),
});
// Sounds and vibrations ask without a screen.
void stored.load();

export const settings = stored.get;
export const useSettings = stored.use;

export function setSetting(key: keyof ArcadeSettings, value: boolean): void {
  void stored.update((held) => ({ ...held, [key]: value }));
}

export function buzz(ms = 15): void {
  if (settings().haptics) vibrate(ms);
}
