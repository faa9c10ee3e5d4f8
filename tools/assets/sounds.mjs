// Plays the interface sounds into files: soft mallets, bubbles and breaths that share one key and one small
// room. Needs ffmpeg: apt-get install ffmpeg. Run: node tools/assets/sounds.mjs
import { spawn } from 'node:child_process';
import { mkdir } from 'node:fs/promises';

const RATE = 44100;
const TAU = 2 * Math.PI;
const folder = new URL('../../assets/sounds/', import.meta.url).pathname;

const notes = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };
/** The pitch of "E5" and the like. */
const pitch = (name) => 440 * 2 ** ((notes[name[0]] - 9) / 12 + Number(name[1]) - 4);

/** Mixes `voice(seconds since its start)` into a sound. */
function add(sound, start, length, voice) {
  const first = Math.round(start * RATE);
  const count = Math.min(Math.round(length * RATE), sound.length - first);
  for (let i = 0; i < count; i++) sound[first + i] += voice(i / RATE, i);
}

const attack = (t, seconds) => (t < seconds ? Math.sin((t / seconds) * (Math.PI / 2)) ** 2 : 1);

/** A wooden bar struck with felt. */
const mallet = (sound, at, note, gain = 1, ring = 0.16) => {
  const f = typeof note === 'string' ? pitch(note) : note;
  add(sound, at, ring * 6, (t) => {
    const body = Math.sin(TAU * f * t) * Math.exp(-t / ring);
    const wood = 0.22 * Math.sin(TAU * f * 3.93 * t) * Math.exp(-t / (ring * 0.18));
    return gain * attack(t, 0.004) * (body + wood);
  });
};

/** A small glass bell. */
const bell = (sound, at, note, gain = 1, ring = 0.3) => {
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
const bubble = (sound, at, from, to, length, gain = 1) => {
  let phase = 0;
  add(sound, at, length, (t) => {
    const run = t / length;
    phase += (TAU * from * (to / from) ** (run ** 0.8)) / RATE;
    return gain * attack(t, 0.006) * Math.sin(phase) * (1 - run) ** 1.6;
  });
};

/** Breath: noise through a band that moves. */
const air = (sound, at, from, to, length, gain = 1) => {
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
const throat = (sound, at, length, { tone, strength, mouth, gain = 1 }) => {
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

const hump = (run, rise = 0.12, fall = 0.35) => Math.min(1, run / rise, (1 - run) / fall) ** 1.3;

const cluck = (sound, at, length, from, to, gain) =>
  throat(sound, at, length, {
    tone: (run) => from * (to / from) ** run,
    strength: (run) => hump(run, 0.15, 0.6),
    mouth: [
      [820, 160, 1],
      [1500, 220, 0.7],
      [2700, 400, 0.25],
    ],
    gain,
  });

const sounds = {
  refresh: [
    0.5,
    (s) => {
      air(s, 0, 500, 2200, 0.22, 0.5);
      mallet(s, 0.09, 'G5', 0.6, 0.07);
      mallet(s, 0.17, 'C6', 0.8, 0.1);
    },
  ],
  post_shared: [
    0.95,
    (s) => {
      air(s, 0, 400, 3000, 0.34, 0.7);
      mallet(s, 0.14, 'C5', 0.7);
      mallet(s, 0.23, 'G5', 0.8);
      bell(s, 0.32, 'E6', 0.6, 0.2);
    },
  ],
  sheep_baa: [
    0.75,
    (s) =>
      throat(s, 0.01, 0.62, {
        tone: (run, t) => (300 + 45 * Math.sin(Math.PI * run)) * (1 + 0.045 * Math.sin(TAU * 8.5 * t)),
        strength: (run, t) => hump(run, 0.1, 0.3) * (0.68 + 0.32 * Math.sin(TAU * 8.5 * t + 1)),
        mouth: [
          [640, 110, 1],
          [1750, 180, 0.6],
          [2600, 260, 0.25],
        ],
      }),
  ],
  chicken_cluck: [
    0.72,
    (s) => {
      cluck(s, 0.01, 0.08, 420, 330, 0.8);
      cluck(s, 0.15, 0.08, 430, 340, 0.8);
      cluck(s, 0.3, 0.28, 410, 640, 1);
    },
  ],
  chooser_open: [
    0.34,
    (s) => {
      bubble(s, 0, 400, 900, 0.16, 0.9);
      mallet(s, 0.1, 'G5', 0.45, 0.06);
    },
  ],
  chooser_close: [
    0.34,
    (s) => {
      bubble(s, 0, 820, 370, 0.17, 0.9);
      mallet(s, 0.1, 'C5', 0.35, 0.06);
    },
  ],
  chooser_select: [0.2, (s) => mallet(s, 0, 'E6', 0.8, 0.035)],
  message_sent: [
    0.36,
    (s) => {
      air(s, 0, 700, 3200, 0.16, 0.55);
      bubble(s, 0.02, 520, 1180, 0.14, 0.9);
    },
  ],
  message_received: [
    0.5,
    (s) => {
      mallet(s, 0, 'E5', 0.8, 0.09);
      mallet(s, 0.085, 'A5', 0.9, 0.12);
    },
  ],
  message_audio_sent: [
    0.48,
    (s) => {
      for (const [i, n] of ['C5', 'E5', 'G5'].entries()) mallet(s, i * 0.055, n, 0.55 + i * 0.12, 0.07);
      air(s, 0.08, 900, 2800, 0.2, 0.4);
    },
  ],
  message_audio_received: [
    0.56,
    (s) => {
      for (const [i, n] of ['G5', 'E5', 'A5'].entries()) mallet(s, i * 0.075, n, 0.65 + i * 0.1, 0.09);
    },
  ],
  message_sticker_sent: [
    0.42,
    (s) => {
      bubble(s, 0, 330, 700, 0.11, 0.8);
      bubble(s, 0.1, 420, 1250, 0.12, 0.9);
    },
  ],
  message_sticker_received: [
    0.46,
    (s) => {
      bubble(s, 0, 900, 420, 0.1, 0.8);
      bubble(s, 0.11, 480, 960, 0.14, 0.9);
      mallet(s, 0.2, 'B5', 0.35, 0.06);
    },
  ],
  message_ping_call: [
    0.95,
    (s) => {
      for (const at of [0, 0.3])
        for (let i = 0; i < 4; i++) mallet(s, at + i * 0.055, i % 2 ? 'E6' : 'C6', 0.75, 0.07);
    },
  ],
  message_ping_hai: [
    0.6,
    (s) => {
      mallet(s, 0, 'C5', 0.8, 0.1);
      bell(s, 0.1, 'G5', 0.8, 0.14);
    },
  ],
  message_ping_nai: [
    0.55,
    (s) => {
      mallet(s, 0, 'F5', 0.8, 0.1);
      mallet(s, 0.13, 'B4', 0.9, 0.12);
    },
  ],
  message_ping_nudge: [
    0.42,
    (s) => {
      for (const at of [0, 0.12]) {
        mallet(s, at, 392, 1, 0.045);
        mallet(s, at, 790, 0.5, 0.03);
      }
    },
  ],
  friend_request: [
    0.85,
    (s) => {
      bell(s, 0, 'G5', 0.7, 0.16);
      bell(s, 0.14, 'D6', 0.8, 0.2);
    },
  ],
  friend_added: [
    1.15,
    (s) => {
      for (const [i, n] of ['C5', 'E5', 'G5', 'C6'].entries()) mallet(s, i * 0.085, n, 0.7, 0.16);
      bell(s, 0.34, 'G6', 0.35, 0.25);
    },
  ],
  moon_drop: [
    1.7,
    (s) => {
      for (const [i, n] of ['G5', 'E5', 'D5', 'C5'].entries()) bell(s, i * 0.19, n, 0.8 - i * 0.08, 0.3);
      air(s, 0.1, 1400, 300, 1.1, 0.25);
    },
  ],
  tooltip: [
    0.24,
    (s) => {
      mallet(s, 0, 'A5', 0.7, 0.04);
      mallet(s, 0.05, 'C6', 0.5, 0.04);
    },
  ],
  announcement: [
    1.35,
    (s) => {
      bell(s, 0, 'C5', 0.8, 0.3);
      bell(s, 0.16, 'G5', 0.8, 0.3);
      bell(s, 0.32, 'E6', 0.7, 0.3);
    },
  ],
};

/** A few soft reflections, as in a small room. */
function room(sound) {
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
  let held = 0;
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
  const out = Math.round(0.05 * RATE);
  return Float32Array.from(
    soft,
    (value, i) => value * gain * Math.min(1, i / 60, ((soft.length - i) / out) ** 1.5),
  );
}

await mkdir(folder, { recursive: true });
for (const [name, [length, play]] of Object.entries(sounds)) {
  const sound = new Float64Array(Math.round(length * RATE));
  play(sound);
  const encoder = spawn('ffmpeg', [
    ...['-loglevel', 'error', '-y', '-f', 'f32le', '-ar', `${RATE}`, '-ac', '1', '-i', '-'],
    ...[
      '-c:a',
      'libmp3lame',
      '-b:a',
      '64k',
      '-map_metadata',
      '-1',
      '-id3v2_version',
      '0',
      '-bitexact',
      `${folder}${name}.mp3`,
    ],
  ]);
  encoder.stderr.pipe(process.stderr);
  encoder.stdin.end(Buffer.from(finish(sound).buffer));
  await new Promise((resolve) => encoder.on('close', resolve));
}
console.log(`${Object.keys(sounds).length} sounds`);
