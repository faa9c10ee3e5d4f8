// biome-ignore lint/style/noRestrictedImports: only a type
import type { SoundFile } from '@/platform/audio/sounds';

/**
 * The keys are the cue names and the type below is drawn from them, so an entry added here can at
 * once be passed to `sfx`. `satisfies` checks the values yet keeps the exact keys; an annotation
 * as `Record<string, SoundFile>` would widen the names to `string`. `combo1` to `combo8` must all
 * stay: `combo` in `cues.ts` builds their names from a number and casts the result, so the
 * compiler would not miss one.
 */
export const CUE_FILES = {
  tick: require('../../../../assets/arcade/tick.wav'),
  card: require('../../../../assets/arcade/card.wav'),
  tileSnap: require('../../../../assets/arcade/tilesnap.wav'),
  softPop: require('../../../../assets/arcade/softpop.wav'),
  dice: require('../../../../assets/arcade/dice.wav'),
  capture: require('../../../../assets/arcade/capture.wav'),
  powerUp: require('../../../../assets/arcade/powerup.wav'),
  levelUp: require('../../../../assets/arcade/levelup.wav'),
  spell: require('../../../../assets/arcade/spell.wav'),
  countdown: require('../../../../assets/arcade/countdown.wav'),
  countdownUrgent: require('../../../../assets/arcade/countdownurgent.wav'),
  win: require('../../../../assets/arcade/win.wav'),
  gameOver: require('../../../../assets/arcade/gameover.wav'),
  blocked: require('../../../../assets/arcade/blocked.wav'),
  combo1: require('../../../../assets/arcade/combo1.wav'),
  combo2: require('../../../../assets/arcade/combo2.wav'),
  combo3: require('../../../../assets/arcade/combo3.wav'),
  combo4: require('../../../../assets/arcade/combo4.wav'),
  combo5: require('../../../../assets/arcade/combo5.wav'),
  combo6: require('../../../../assets/arcade/combo6.wav'),
  combo7: require('../../../../assets/arcade/combo7.wav'),
  combo8: require('../../../../assets/arcade/combo8.wav'),
} satisfies Record<string, SoundFile>;

/**
 * A name that is no key fails to compile: `tileSnap` passes, `tilesnap` does not.
 */
export type SoundCue = keyof typeof CUE_FILES;
