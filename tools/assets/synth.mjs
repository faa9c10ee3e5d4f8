// The instruments of the app's sounds, and the way of a sound into its file. Needs ffmpeg: apt-get install ffmpeg
import { spawn } from 'node:child_process';
import { mkdir } from 'node:fs/promises';
import { dirname } from 'node:path';

const RATE = 44100;
export const TAU = 2 * Math.PI;
const assets = new URL('../../assets/', import.meta.url).pathname;

const notes = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };
/** The pitch of "E5", "F#4" or "Bb3". */
export function pitch(name) {
  const [, letter, shift, octave] = /^([A-G])([#b]?)(\d)$/.exec(name);
  return (
    440 * 2 ** ((notes[letter] + (shift === '#' ? 1 : shift === 'b' ? -1 : 0) - 9) / 12 + Number(octave) - 4)
  );
}

/** Mixes `voice(seconds since its start)` into a sound. What sticks out of a loop sounds on at its beginning. */
function add(sound, start, length, voice) {
  const first = Math.round(start * RATE);
  const count = Math.round(length * RATE);
  for (let i = 0; i < count; i++) {
    const at = first + i;
    if (at < sound.length) sound[at] += voice(i / RATE);
    else if (sound.loops) sound[at % sound.length] += voice(i / RATE);
    else break;
  }
}

const attack = (t, seconds) => (t < seconds ? Math.sin((t / seconds) * (Math.PI / 2)) ** 2 : 1);

/** A wooden bar struck with felt. */
export const mallet = (sound, at, note, gain = 1, ring = 0.16) => {
  const f = typeof note === 'string' ? pitch(note) : note;
  add(sound, at, ring * 6, (t) => {
    const body = Math.sin(TAU * f * t) * Math.exp(-t / ring);
    const wood = 0.22 * Math.sin(TAU * f * 3.93 * t) * Math.exp(-t / (ring * 0.18));
    return gain * attack(t, 0.004) * (body + wood);
  });
};

/** A small glass bell. */
export const bell = (sound, at, note, gain = 1, ring = 0.3) => {
  const f = pitch(note);
  add(sound, at, ring * 6, (t) => {
    const tone = Math.sin(TAU * f * t + 0.5 * Math.sin(TAU * f * 2 * t) * Math.exp(-t / (ring * 0.3)));
    return (
      gain *
      attack(t, 0.005) *
      (tone + 0.15 * Math.sin(TAU * f * 2.76 * t) * Math.exp(-t / (ring * 0.25))) *
      Math.exp(-t / ring)
    );
  });
};

/** A drop whose pitch runs from one end to the other. */
export const bubble = (sound, at, from, to, length, gain = 1) => {
  let phase = 0;
  add(sound, at, length, (t) => {
    const run = t / length;
    phase += (TAU * from * (to / from) ** (run ** 0.8)) / RATE;
    return gain * attack(t, 0.006) * Math.sin(phase) * (1 - run) ** 1.6;
  });
};

/** Breath: noise through a band that moves. */
export const air = (sound, at, from, to, length, gain = 1) => {
  let seed = 7;
  let low = 0;
  let band = 0;
  add(sound, at, length, (t) => {
    seed = (seed * 48271) % 2147483647;
    const run = t / length;
    const f = 2 * Math.sin((Math.PI * from * (to / from) ** run) / RATE);
    low += f * band;
    band += f * (seed / 1073741823.5 - 1 - low - 0.5 * band);
    return gain * 1.1 * band * Math.sin(Math.PI * run) ** 2;
  });
};

/** A throat: a buzzing tone through the resonances of an open mouth. */
export const throat = (sound, at, length, { tone, strength, mouth, gain = 1 }) => {
  const filters = mouth.map(([f, width, share]) => {
    const r = Math.exp((-Math.PI * width) / RATE);
    return { a: 2 * r * Math.cos((TAU * f) / RATE), b: -r * r, share: share * (1 - r), x: 0, y: 0 };
  });
  let phase = 0;
  add(sound, at, length, (t) => {
    phase += tone(t / length, t) / RATE;
    const buzz = (1 - 2 * (phase % 1)) * strength(t / length, t);
    let sum = 0;
    for (const filter of filters) {
      const out = buzz * filter.share + filter.a * filter.x + filter.b * filter.y;
      filter.y = filter.x;
      filter.x = out;
      sum += out;
    }
    return gain * sum;
  });
};

/** The voice of an old console: a hollow square wave, or a rounder triangle. */
export const chip = (
  sound,
  at,
  from,
  length,
  { to = from, gain = 1, duty = 0.5, round = false, hold = 0.6, shake = 0 } = {},
) => {
  const [first, last] = [from, to].map((note) => (typeof note === 'string' ? pitch(note) : note));
  let phase = 0;
  let held = 0;
  add(sound, at, length, (t) => {
    const run = t / length;
    phase = (phase + (first * (last / first) ** run * (1 + shake * Math.sin(TAU * 6 * t))) / RATE) % 1;
    const wave = round ? 4 * Math.abs(phase - 0.5) - 1 : phase < duty ? 1.2 * (1 - duty) : -1.2 * duty;
    held += 0.35 * (wave - held);
    return (
      gain *
      held *
      attack(t, 0.003) *
      (run < hold ? 1 - 0.3 * (run / hold) : 0.7 * ((1 - run) / (1 - hold)) ** 1.5)
    );
  });
};

/** A burst of noise: drums, crumbling stone, brakes. */
export const noise = (sound, at, length, { gain = 1, dull = 0.5, steps = 1 } = {}) => {
  let seed = 99;
  let held = 0;
  let value = 0;
  let count = 0;
  add(sound, at, length, (t) => {
    if (count++ % steps === 0) {
      seed = (seed * 48271) % 2147483647;
      value = seed / 1073741823.5 - 1;
    }
    held += dull * (value - held);
    return gain * held * attack(t, 0.002) * (1 - t / length) ** 2.2;
  });
};

/** A few soft reflections, as in a small room. */
function room(sound) {
  if (sound.loops) return sound;
  const taps = [
    [0.011, 0.16],
    [0.019, 0.13],
    [0.031, 0.1],
    [0.047, 0.07],
    [0.071, 0.045],
  ];
  const out = Float64Array.from(sound);
  for (const [delay, share] of taps) {
    const shift = Math.round(delay * RATE);
    for (let i = shift; i < sound.length; i++) out[i] += sound[i - shift] * share;
  }
  return out;
}

/** Takes the edge off, evens the loudness, and lets both ends begin and end in silence. */
function finish(sound) {
  let held = sound.loops ? sound[sound.length - 1] : 0;
  const soft = room(sound).map((value) => {
    held += 0.62 * (value - held);
    return held;
  });
  const span = Math.round(0.05 * RATE);
  let loudest = 0;
  for (let start = 0; start + span <= soft.length; start += span / 5) {
    let sum = 0;
    for (let i = Math.floor(start); i < Math.floor(start) + span; i++) sum += soft[i] ** 2;
    loudest = Math.max(loudest, Math.sqrt(sum / span));
  }
  const peak = soft.reduce((top, value) => Math.max(top, Math.abs(value)), 0);
  const gain = Math.min(0.14 / loudest, 0.6 / peak);
  if (sound.loops) return Float32Array.from(soft, (value) => value * gain);
  const out = Math.round(0.05 * RATE);
  return Float32Array.from(
    soft,
    (value, i) => value * gain * Math.min(1, i / 60, ((soft.length - i) / out) ** 1.5),
  );
}

/** Plays a piece of the given length (seconds) into a file under assets/; `loops` makes its end meet its start. */
export async function record(name, length, play, { loops = false } = {}) {
  const sound = Object.assign(new Float64Array(Math.round(length * RATE)), { loops });
  play(sound);
  const file = `${assets}${name}`;
  await mkdir(dirname(file), { recursive: true });
  const format = name.endsWith('.wav')
    ? ['-ar', '22050', '-c:a', 'pcm_s16le']
    : ['-c:a', 'libmp3lame', '-b:a', '64k'];
  const encoder = spawn('ffmpeg', [
    ...['-loglevel', 'error', '-y', '-f', 'f32le', '-ar', `${RATE}`, '-ac', '1', '-i', '-'],
    ...[...format, '-map_metadata', '-1', '-id3v2_version', '0', '-bitexact', file],
  ]);
  encoder.stderr.pipe(process.stderr);
  encoder.stdin.end(Buffer.from(finish(sound).buffer));
  await new Promise((resolve) => encoder.on('close', resolve));
}
