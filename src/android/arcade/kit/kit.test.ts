/*
 * Checks the kit's settings, cues, emblems and particles with the platform's sound and vibration
 * replaced by fakes. Both fakes write to one list, `heard`, so a test can compare what was played
 * and in which order. The settings store begins loading as soon as it is imported, so each test
 * that needs it sets up the fake browser first and imports it afterwards.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeBrowser } from '@/core/fakes';
import { ARCADE_GAMES, SOLO_GAMES } from '../catalogue';
import { emblemOf } from './emblemShapes';
import { particlesOf } from './particles';

/**
 * Vitest lifts `vi.mock` above this line, so the factories may touch the list only in functions
 * that run later.
 */
const heard: string[] = [];
vi.mock('@/platform/touch/haptics', () => ({ vibrate: (ms: number) => heard.push(`${ms} ms`) }));
vi.mock('@/platform/audio/sounds', () => ({ loadSound: (file: string) => () => heard.push(file) }));
vi.mock('./cueFiles', () => ({ CUE_FILES: { win: 'win', combo1: 'combo1', combo8: 'combo8' } }));

beforeEach(() => {
  heard.length = 0;
  // Gives the next dynamic import a fresh store, without the switches set by the test before.
  vi.resetModules();
});

test('a changed switch is stored with the others, and missing ones take their defaults', async () => {
  const { held } = fakeBrowser();
  const key = 'zemb.arcade.settings.v1';
  held.set(key, JSON.stringify({ sounds: false, haptics: true }));
  const { setSetting, settings } = await import('./settingsStore');
  setSetting('haptics', false);
  const expected = { sounds: false, haptics: false, autoMove: true, keepAwake: true, reducedMotion: false };
  // `setSetting` hands back no promise, so the write has to be waited for.
  await vi.waitFor(() => expect(JSON.parse(held.get(key)!)).toEqual(expected));
  expect(settings()).toEqual(expected);
});

test('cues and vibrations obey their switches', async () => {
  fakeBrowser();
  const { buzz, setSetting } = await import('./settingsStore');
  const { combo, sfx } = await import('./cues');
  // Steps outside 1 to 8 are clamped: 0 plays `combo1`, 12 plays `combo8`.
  sfx(combo(0));
  sfx(combo(12));
  buzz();
  setSetting('sounds', false);
  sfx('win');
  buzz(30);
  setSetting('haptics', false);
  buzz();
  expect(heard).toEqual(['combo1', 'combo8', '15 ms', '30 ms']);
});

test('every game has an emblem of its own', () => {
  const drawings = [...ARCADE_GAMES, ...SOLO_GAMES].map((game) => JSON.stringify(emblemOf(game)));
  expect(new Set(drawings).size).toBe(drawings.length);
  // Every plain object inherits `constructor`, so a bare lookup would return a function instead of
  // the fallback.
  expect(emblemOf('constructor')).toBe(emblemOf('tictactoe'));
});

test('a particle flies through its key points', () => {
  // Particle 0 has the angle (0 - 5) * 0.05 = -0.25 and the distance 100 * 0.65 = 65. Of its five
  // key frames, the third, at 0.35, is where the arc bends.
  const [start, , peak, , end] = particlesOf(16, 100)[0].flight;
  const drop = Math.sin(-0.25) * 65 + 24;
  expect(start).toMatchObject({ x: 0, y: 0, scale: 0.3, opacity: 1 });
  expect(peak.y).toBeCloseTo(drop * 0.55 - 12);
  expect([end.x, end.y, end.scale, end.opacity, end.rotate]).toEqual(
    [Math.cos(-0.25) * 65, drop, 0.2, 0, 180].map((value) => expect.closeTo(value)),
  );
});
