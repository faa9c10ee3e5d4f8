/*
 * Keeps the player's choice of skin, scanlines, sound and music in a stored value and offers the
 * two ways to change it.
 */
import { storedValue } from '@/core/data/storedValue';
import type { JumpRunSkin } from './palette';

export interface JumpRunLook {
  skin: JumpRunSkin;
  scanlines: boolean;
  sound: boolean;
  music: boolean;
}

export const storedLook = storedValue<JumpRunLook>('zemb.arcade.jumpRun.look', {
  fallback: { skin: 'classic', scanlines: false, sound: true, music: true },
  // Missing or odd fields end up as in the fallback: scanlines need a stored `true`, while sound
  // and music stay on unless `false` was stored.
  parse(text) {
    const { skin, scanlines, sound, music } = JSON.parse(text);
    return {
      skin: skin === 'zemb' ? skin : 'classic',
      scanlines: scanlines === true,
      sound: sound !== false,
      music: music !== false,
    };
  },
});

export function swapSkin(): void {
  void storedLook.update((look) => ({ ...look, skin: look.skin === 'zemb' ? 'classic' : 'zemb' }));
}

export function flipLook(key: Exclude<keyof JumpRunLook, 'skin'>): void {
  void storedLook.update((look) => ({ ...look, [key]: !look[key] }));
}
