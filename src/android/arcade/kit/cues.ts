import { soundBoard } from '@/core/audio/soundBoard';
import { CUE_FILES, type SoundCue } from './cueFiles';
import { settings } from './settingsStore';

export type { SoundCue } from './cueFiles';

const play = soundBoard(CUE_FILES);

/** Plays a cue from its beginning, unless the arcade's sounds are off. */
export function sfx(name: SoundCue): void {
  if (settings().sounds) play(name);
}

/** The cue of a combo's step: eight of them, rising in pitch. */
export const combo = (step: number) => `combo${Math.min(8, Math.max(1, Math.round(step)))}` as SoundCue;
