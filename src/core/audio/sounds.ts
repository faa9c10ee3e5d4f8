/*
 * Decides whether an interface sound or a vibration may happen, and keeps the reader's switches
 * for that in the device's secure store. Each sound passes through `playUiSound`, which asks the
 * recording flag and the sound's category before the sound board plays it; vibrations ask their
 * category alone. Setters describe only the switches they move, and `change` lays those over the
 * held ones. Loading begins at import, so the first use needs no set-up call.
 */
import { storedValue } from '@/core/data/storedValue';
import { getItem } from '@/platform/storage/secureStore';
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

/**
 * A partial set of switches: what is left out stays as it was when laid over a full set.
 */
type Switches = { [Group in keyof SoundHapticPrefs]?: Partial<SoundHapticPrefs[Group]> };

const KEY = 'zemb.sound-haptic-prefs.v1';
const ALL_ON: SoundHapticPrefs = {
  sounds: { refresh: true, composer: true, dmMessages: true, dmPings: true, alerts: true },
  haptics: { refresh: true, reactions: true, composer: true, navigation: true, arcade: true },
};

/**
 * Builds new objects, so `ALL_ON` and the held value are never altered in place.
 */
const laidOver = (held: SoundHapticPrefs, switches: Switches): SoundHapticPrefs => ({
  sounds: { ...held.sounds, ...switches.sounds },
  haptics: { ...held.haptics, ...switches.haptics },
});

/**
 * Drops values that are not booleans, so `{ alerts: "no", refresh: false }` keeps only `refresh`
 * and `alerts` falls back to on.
 */
const onlySwitches = (group: object = {}) =>
  Object.fromEntries(Object.entries(group).filter(([, on]) => typeof on === 'boolean'));

/**
 * Throws on text that is not JSON. Categories absent from an older or partial record come out as
 * on.
 */
function parse(text: string): SoundHapticPrefs {
  const { sounds, haptics } = JSON.parse(text);
  return laidOver(ALL_ON, { sounds: onlySwitches(sounds), haptics: onlySwitches(haptics) });
}

const prefs = storedValue(KEY, { fallback: ALL_ON, parse });
export const useSoundHapticPrefs = prefs.use;

/** Reads the stored switches, once per run. */
export const hydrateSoundHapticPrefs = prefs.load;
// Not awaited: whatever plays before the read ends goes by the switches held at that moment.
hydrateSoundHapticPrefs();

/**
 * The latest write, kept so that `chosenAppSwitches` does not read the store ahead of it.
 */
let writing: Promise<unknown> = Promise.resolve();

/**
 * Hands over a function, not a finished value, so a switch moved while the record is still being
 * read is laid over what the read brings.
 */
function change(switches: Switches): void {
  writing = prefs.update((held) => laidOver(held, switches));
}

export const isSoundCategoryEnabled = (category: SoundCategory): boolean => prefs.get().sounds[category];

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
  // Without this wait, a switch moved just before the call could be missing from the text read
  // next.
  await writing;
  // Reads the store itself, since the held switches are all on by default and cannot tell a choice
  // from none.
  const text = await getItem(KEY);
  try {
    const { sounds, haptics } = parse(text ?? '');
    // One category speaks for each group: `refresh` for sounds, `navigation` for haptics. `arcade`
    // would not do, as `setAllAppHaptics` leaves it out.
    return { sounds: sounds.refresh, haptics: haptics.navigation };
  } catch {
    return undefined;
  }
}

/** A short vibration, unless the reader has switched its category off. */
export function vibrateFor(category: HapticCategory, ms: number): void {
  if (prefs.get().haptics[category]) vibrate(ms);
}

const play = soundBoard(SOUND_FILES);
/**
 * Held in memory only and apart from the switches, so a recording never changes what is stored. It
 * does not hold back vibrations.
 */
let isRecording = false;

/** While somebody speaks a voice note, what arrives meanwhile would be heard in it. */
export function hushForRecording(recording: boolean): void {
  isRecording = recording;
}

/** Plays an interface sound from its beginning; different sounds may overlap. */
export function playUiSound(name: UiSound, category: SoundCategory = 'alerts'): void {
  if (!isRecording && isSoundCategoryEnabled(category)) play(name);
}

export const playPostShared = (): void => playUiSound('post_shared', 'composer');
export const playChooserOpen = (): void => playUiSound('chooser_open', 'composer');
export const playChooserClose = (): void => playUiSound('chooser_close', 'composer');

/**
 * `string & {}` accepts any string yet keeps the listed names as editor suggestions; plain
 * `string` would swallow them. Other kinds, such as `photo`, get the ordinary message sound.
 */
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

/**
 * A Map finds only its own entries; on a plain object a kind like `constructor` would find an
 * inherited member instead of falling back to the nudge.
 */
const pings: ReadonlyMap<string, UiSound> = new Map([
  ['call', 'ping_call'],
  ['no', 'ping_no'],
  ['yes', 'ping_yes'],
  ['checkmark', 'ping_yes'],
]);

export const playDmPing = (kind: string): void => playUiSound(pings.get(kind) ?? 'ping_nudge', 'dmPings');
