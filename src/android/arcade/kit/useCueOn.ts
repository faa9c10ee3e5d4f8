import { useEffect } from 'react';
import { type SoundCue, sfx } from './cues';

/** Plays a cue whenever `flag` turns truthy, or takes another truthy value. */
export function useCueOn(flag: unknown, name: SoundCue): void {
  useEffect(() => {
    if (flag) sfx(name);
  }, [flag, name]);
}
