// The platformer's own effects and music. Players are made when first wanted and kept; failures are silent.
import { soundBoard } from '@/core/audio/soundBoard';
import { loadLoop } from '@/platform/audio/sounds';
import { settings } from '../../kit/settingsStore';
import { EFFECT_FILES, TRACK_FILES } from './soundFiles';
import type { JumpRunEvent } from './state';

export type Track = keyof typeof TRACK_FILES;

const EFFECT_VOLUME = 0.85;
const MUSIC_VOLUME = 0.12;
const SKID_PAUSE = 160;

const playEffect = soundBoard(EFFECT_FILES, EFFECT_VOLUME);
let lastSkid = 0;

const sfxKeyFor = (event: JumpRunEvent, stompCombo: number) =>
  event === 'stomp' ? (`stomp${Math.min(4, Math.max(1, stompCombo))}` as keyof typeof EFFECT_FILES) : event;

export function playJumpRunSfx(event: JumpRunEvent, stompCombo: number, soundOn: boolean): void {
  if (!soundOn || !settings().sounds) return;
  if (event === 'skid') {
    if (Date.now() - lastSkid < SKID_PAUSE) return;
    lastSkid = Date.now();
  }
  playEffect(sfxKeyFor(event, stompCombo));
}

const loops: Partial<Record<Track, ReturnType<typeof loadLoop>>> = {};
let current: Track | null = null;

async function start(track: Track) {
  try {
    loops[track] ??= loadLoop(TRACK_FILES[track], MUSIC_VOLUME);
    await loops[track].start();
  } catch {
    if (current === track) current = null;
  }
}

/** Makes this the one track that plays; one that plays already goes on. */
export function syncJumpRunBgm(track: Track | null, on: boolean): void {
  const wanted = on && settings().sounds ? track : null;
  if (wanted === current) return;
  stopJumpRunBgm();
  current = wanted;
  if (wanted) void start(wanted);
}

export function stopJumpRunBgm(): void {
  try {
    if (current) loops[current]?.stop();
  } catch {
    // A player that is broken plays nothing.
  }
  current = null;
}
