import { createStore } from '@/core/store';
import { getItem, setItem } from '@/platform/storage/secureStore';
import { vibrate } from '@/platform/touch/haptics';
import { soundBoard } from './soundBoard';
import { SOUND_FILES, type UiSound } from './soundFiles';

export type { UiSound } from './soundFiles';
export type SoundCategory = 'refresh' | 'composer' | 'dmMessages' | 'dmPings' | 'alerts';
export type HapticCategory = 'refresh' | 'reactions' | 'composer' | 'navigation' | 'arcade';

export interface SoundHapticPrefs {
  sounds: Record<SoundCategory, boolean>;
  haptics: Record<HapticCategory, boolean>;
}

type Switches = { [Group in keyof SoundHapticPrefs]?: Partial<SoundHapticPrefs[Group]> };

const KEY = 'zemb.sound-haptic-prefs.v1';
const ALL_ON: SoundHapticPrefs = {
  sounds: { refresh: true, composer: true, dmMessages: true, dmPings: true, alerts: true },
  haptics: { refresh: true, reactions: true, composer: true, navigation: true, arcade: true },
};

const prefs = createStore(ALL_ON);
export const useSoundHapticPrefs = prefs.use;

const laidOver = (held: SoundHapticPrefs, switches: Switches): SoundHapticPrefs => ({
  sounds: { ...held.sounds, ...switches.sounds },
  haptics: { ...held.haptics, ...switches.haptics },
});

let reading: Promise<void> | undefined;
/** Switched while the stored record was still being read: newer than what it holds. */
let early: Switches = {};
let writing: Promise<void> = Promise.resolve();

async function readStored(): Promise<void> {
  try {
    const text = await getItem(KEY);
    if (text) prefs.set(laidOver(laidOver(ALL_ON, JSON.parse(text)), early));
  } catch {
    // Unreadable switches are all on.
  }
}

/** Reads the stored switches, once per run. */
export function hydrateSoundHapticPrefs(): Promise<void> {
  reading ??= readStored();
  return reading;
}
hydrateSoundHapticPrefs();

function change(switches: Switches): void {
  early = {
    sounds: { ...early.sounds, ...switches.sounds },
    haptics: { ...early.haptics, ...switches.haptics },
  };
  prefs.set((held) => laidOver(held, switches));
  writing = Promise.all([reading, writing])
    .then(() => setItem(KEY, JSON.stringify(prefs.get())))
    .catch(() => {});
}

export const isSoundCategoryEnabled = (category: SoundCategory): boolean =>
  prefs.get().sounds[category] ?? true;

export const setSoundCategoryEnabled = (category: SoundCategory, on: boolean): void =>
  change({ sounds: { [category]: on } });

export const setHapticCategoryEnabled = (category: HapticCategory, on: boolean): void =>
  change({ haptics: { [category]: on } });

export const setAllAppSounds = (on: boolean): void =>
  change({ sounds: { refresh: on, composer: on, dmMessages: on, dmPings: on, alerts: on } });

/** The arcade keeps its own switch. */
export const setAllAppHaptics = (on: boolean): void =>
  change({ haptics: { refresh: on, reactions: on, composer: on, navigation: on } });

/** The two app-wide switches as stored on this device, or nothing when nobody has chosen yet. */
export async function chosenAppSwitches(): Promise<{ sounds: boolean; haptics: boolean } | undefined> {
  await writing;
  const text = await getItem(KEY);
  if (!text) return undefined;
  const stored: Switches = JSON.parse(text);
  return { sounds: stored.sounds?.refresh ?? true, haptics: stored.haptics?.navigation ?? true };
}

/** A short vibration, unless the reader has switched its category off. */
export function vibrateFor(category: HapticCategory, ms: number): void {
  if (prefs.get().haptics[category] ?? true) vibrate(ms);
}

const play = soundBoard(SOUND_FILES);

/** Plays an interface sound from its beginning; different sounds may overlap. */
export function playUiSound(name: UiSound, category: SoundCategory = 'alerts'): void {
  if (isSoundCategoryEnabled(category)) play(name);
}

export const playPostShared = (): void => playUiSound('post_shared', 'composer');
export const playChooserOpen = (): void => playUiSound('chooser_open', 'composer');
export const playChooserClose = (): void => playUiSound('chooser_close', 'composer');

type Named<T extends string> = T | (string & {});

export const playDmSent = (kind: Named<'sticker' | 'voice'>): void =>
  playUiSound(
    kind === 'sticker' ? 'message_sticker_sent' : kind === 'voice' ? 'message_audio_sent' : 'message_sent',
    'dmMessages',
  );

export const playDmReceived = (kind: Named<'sticker' | 'voice'>): void =>
  playUiSound(
    kind === 'sticker'
      ? 'message_sticker_received'
      : kind === 'voice'
        ? 'message_audio_received'
        : 'message_received',
    'dmMessages',
  );

const pings: ReadonlyMap<string, UiSound> = new Map([
  ['call', 'ping_call'],
  ['no', 'ping_no'],
  ['yes', 'ping_yes'],
  ['checkmark', 'ping_yes'],
]);

export const playDmPing = (kind: string): void => playUiSound(pings.get(kind) ?? 'ping_nudge', 'dmPings');
