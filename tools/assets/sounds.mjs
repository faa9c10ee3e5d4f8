// Plays the interface sounds into files: soft mallets, bubbles and breaths that share one key and one small
// room. Run: node tools/assets/sounds.mjs
import { air, bell, bubble, mallet, record, TAU, throat } from './synth.mjs';

/**
 * The loudness over a sound, with `run` going from 0 to 1: up during `rise`, level at 1, down
 * during `fall`. With the defaults, run 0.06 is halfway up and gives 0.5 ** 1.3, about 0.41. `run`
 * must not pass 1, as a negative number to the power of 1.3 is NaN.
 */
const hump = (run, rise = 0.12, fall = 0.35) => Math.min(1, run / rise, (1 - run) / fall) ** 1.3;

const cluck = (sound, at, length, from, to, gain) =>
  throat(sound, at, length, {
    // The pitch glides by equal ratios, as the ear hears it: from 410 to 640 Hz it passes 512 Hz
    // halfway, not 525.
    tone: (run) => from * (to / from) ** run,
    strength: (run) => hump(run, 0.15, 0.6),
    mouth: [
      [820, 160, 1],
      [1500, 220, 0.7],
      [2700, 400, 0.25],
    ],
    gain,
  });

/**
 * Each key becomes a file name; its pair holds the length in seconds and the function that plays
 * into the buffer. Whatever rings past the length is dropped. `record` evens the loudness at the
 * end, so gains only weigh the parts of one sound against each other.
 */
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
        // The pitch arches from 300 to 345 Hz and back, while a tremble of 8.5 Hz moves it by 4.5%
        // either way.
        tone: (run, t) => (300 + 45 * Math.sin(Math.PI * run)) * (1 + 0.045 * Math.sin(TAU * 8.5 * t)),
        // The same tremble takes the loudness between 0.36 and 1, one radian ahead of the pitch.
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
      // A mallet lasts six times its ring, here 0.36 s from 0.1 on, which is past the end at 0.34.
      // By then it has faded to about 2%, so the cut is not heard.
      mallet(s, 0.1, 'G5', 0.45, 0.06);
    },
  ],
  chooser_close: [
    0.34,
    (s) => {
      // The pitch falls where that of `chooser_open` rises, so the two sound like a pair.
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
      // Strikes at 0, 0.055 and 0.11 s with gains of 0.55, 0.67 and 0.79: the run grows towards
      // its last note.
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
      // Two bursts of C6, E6, C6, E6. The first one's last strike falls at 0.165 s, which leaves a
      // gap before the second at 0.3.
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
        // Mallets take a number as hertz. 790 lies slightly above the octave of 392, which would
        // be 784.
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
      // The bells start 0.19 s apart but ring much longer, so they overlap, each softer than the
      // one before: 0.8, 0.72, 0.64, 0.56.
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

// One at a time: `record` returns once its ffmpeg has closed.
for (const [name, [length, play]] of Object.entries(sounds)) await record(`sounds/${name}.mp3`, length, play);
