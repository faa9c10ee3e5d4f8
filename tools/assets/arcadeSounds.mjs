// The arcade: cues of the game tables in wood and glass, and the platformer in the voice of an old console.
// Run: node tools/assets/arcadeSounds.mjs
import { air, bell, bubble, chip, mallet, noise, record } from './synth.mjs';

/**
 * Starts one note every `step` seconds from 0 on, and hands the remaining arguments unchanged to
 * the instrument for each. With 'C5 E5 G5' and 0.06 the notes begin at 0, 0.06 and 0.12.
 */
const row = (play, sound, notes, step, ...rest) => {
  for (const [i, note] of notes.split(' ').entries()) play(sound, i * step, note, ...rest);
};
/**
 * Here step and length are independent: a length above the step lets the notes overlap, one below
 * it leaves a gap. The checkpoint has 0.09 and 0.16, so each note still sounds for 0.07 into the
 * next.
 */
const chips = (sound, notes, step, length, options) => {
  for (const [i, note] of notes.split(' ').entries()) chip(sound, i * step, note, length, options);
};

/**
 * Each name becomes the file's name. Its value is a pair: the length in seconds, and a function
 * that plays into the sound it is given. Nothing sounds until the loops at the end call it.
 */
const cues = {
  tick: [0.12, (s) => mallet(s, 0, 'C6', 0.8, 0.02)],
  card: [
    0.22,
    (s) => {
      air(s, 0, 1800, 4200, 0.13, 0.9);
      mallet(s, 0.08, 'G4', 0.35, 0.02);
    },
  ],
  tilesnap: [
    0.2,
    (s) => {
      mallet(s, 0, 'D5', 0.9, 0.022);
      mallet(s, 0.018, 'A5', 0.5, 0.018);
      noise(s, 0, 0.03, { gain: 0.5 });
    },
  ],
  softpop: [0.2, (s) => bubble(s, 0, 380, 860, 0.11)],
  dice: [
    0.55,
    (s) => {
      // Each hit is weaker than the one before, as both values fall with the time: the first has
      // 0.8 for the mallet and 0.5 for the noise, the last, at 0.42, has 0.38 and about 0.25.
      for (const [at, note] of [
        [0, 'E5'],
        [0.07, 'B4'],
        [0.13, 'F#5'],
        [0.21, 'D5'],
        [0.3, 'E5'],
        [0.42, 'C5'],
      ]) {
        mallet(s, at, note, 0.8 - at, 0.018);
        noise(s, at, 0.025, { gain: 0.5 - at * 0.6 });
      }
    },
  ],
  capture: [
    0.5,
    (s) => {
      bubble(s, 0, 900, 260, 0.16);
      mallet(s, 0.14, 'C4', 0.9, 0.08);
      mallet(s, 0.22, 'G4', 0.7, 0.1);
    },
  ],
  powerup: [
    0.75,
    (s) => {
      row(mallet, s, 'C5 E5 G5 C6 E6', 0.06, 0.7, 0.09);
      air(s, 0.05, 800, 4000, 0.4, 0.4);
    },
  ],
  levelup: [
    1.1,
    (s) => {
      row(mallet, s, 'G4 C5 E5 G5', 0.09, 0.7, 0.12);
      bell(s, 0.38, 'C6', 0.7, 0.22);
      bell(s, 0.38, 'E6', 0.5, 0.22);
    },
  ],
  spell: [
    1.1,
    (s) => {
      row(bell, s, 'B5 F#6 D6 A5 E6', 0.075, 0.5, 0.16);
      air(s, 0, 3500, 900, 0.8, 0.5);
    },
  ],
  countdown: [0.2, (s) => mallet(s, 0, 'A5', 0.8, 0.04)],
  countdownurgent: [
    0.26,
    (s) => {
      mallet(s, 0, 'D6', 0.9, 0.04);
      mallet(s, 0.09, 'D6', 0.9, 0.04);
    },
  ],
  win: [
    1.5,
    (s) => {
      row(mallet, s, 'C5 G5 E5 G5 C6', 0.11, 0.75, 0.13);
      // The row's last note starts at 4 × 0.11 = 0.44, so this chord follows it as a close of its
      // own.
      for (const note of ['C6', 'E6', 'G6']) bell(s, 0.58, note, 0.4, 0.28);
    },
  ],
  gameover: [
    1.25,
    (s) => {
      row(mallet, s, 'G5 E5 C5', 0.17, 0.8, 0.14);
      bell(s, 0.52, 'A4', 0.8, 0.25);
    },
  ],
  blocked: [
    0.3,
    (s) => {
      mallet(s, 0, 'E4', 1, 0.035);
      mallet(s, 0.08, 'D#4', 1, 0.045);
    },
  ],
};
// One figure that climbs the scale with each further move of a combo.
const scale = ['C5', 'D5', 'E5', 'G5', 'A5', 'C6', 'D6', 'E6', 'G6', 'A6'];
// Combo n takes three neighbours of the scale, from index n - 1 on. The eighth uses 7, 8 and 9,
// the last there are, so a ninth combo needs another note in the scale.
for (let n = 1; n <= 8; n++) {
  cues[`combo${n}`] = [
    0.5,
    (s) => {
      // This runs only when the files are recorded. It still finds its own n, because `let` makes
      // a new one for each round of the loop.
      for (let i = 0; i < 3; i++) mallet(s, i * 0.055, scale[n - 1 + i], 0.6 + i * 0.15, 0.08);
    },
  ];
}

/**
 * A falling thud with a rising chirp shortly after. Each further n lifts the thud by 12 percent
 * and the chirp by 19: for n = 3 the thud starts at about 351 instead of 250, the chirp at about
 * 843 instead of 500.
 */
const stomp = (n) => [
  0.24,
  (s) => {
    chip(s, 0, 250 * 1.12 ** n, 0.09, { to: 120 * 1.12 ** n, round: true });
    chip(s, 0.05, 500 * 1.19 ** n, 0.12, { to: 900 * 1.19 ** n, gain: 0.5 });
  },
];
/**
 * Pairs like those of the cues, but in a table of their own: powerup and gameover occur in both,
 * and go to different folders.
 */
const effects = {
  jump: [0.26, (s) => chip(s, 0, 300, 0.2, { to: 760, duty: 0.25, hold: 0.4 })],
  coin: [
    0.42,
    (s) => {
      // The second note starts just as this one ends.
      chip(s, 0, 'B5', 0.07);
      chip(s, 0.07, 'E6', 0.3, { hold: 0.15 });
    },
  ],
  bump: [0.16, (s) => chip(s, 0, 190, 0.11, { to: 110, round: true })],
  brick: [
    0.34,
    (s) => {
      noise(s, 0, 0.28, { steps: 6, dull: 0.7 });
      noise(s, 0.07, 0.2, { steps: 11, dull: 0.6, gain: 0.8 });
    },
  ],
  stomp1: stomp(0),
  stomp2: stomp(1),
  stomp3: stomp(2),
  stomp4: stomp(3),
  kick: [
    0.2,
    (s) => {
      noise(s, 0, 0.05, { gain: 0.6 });
      chip(s, 0, 640, 0.13, { to: 240, duty: 0.25 });
    },
  ],
  powerup: [0.7, (s) => chips(s, 'G4 B4 D5 G5 A4 C#5 E5 A5 B4 D#5 F#5 B5', 0.05, 0.07, { duty: 0.25 })],
  hurt: [0.5, (s) => chip(s, 0, 520, 0.42, { to: 130, duty: 0.25, shake: 0.12 })],
  checkpoint: [0.6, (s) => chips(s, 'C5 G5 C6 E6', 0.09, 0.16, { duty: 0.25 })],
  spring: [0.4, (s) => chip(s, 0, 220, 0.32, { to: 1050, round: true, shake: 0.09 })],
  skid: [0.16, (s) => noise(s, 0, 0.14, { steps: 3, dull: 0.8 })],
  extralife: [0.85, (s) => chips(s, 'E5 G5 E6 C6 D6 G6', 0.11, 0.13)],
  clear: [
    2.3,
    (s) => {
      chips(s, 'G4 C5 E5 G5 C6 E6 G6', 0.12, 0.14);
      chips(s, 'Ab5 Bb5 C6', 0.18, 0.2);
      for (const note of ['C5', 'E5', 'G5']) chip(s, 1.2, note, 0.9, { gain: 0.5, hold: 0.3 });
    },
  ],
  victory: [
    3,
    (s) => {
      chips(s, 'C5 C5 C5 E5 G5 E5 G5 C6', 0.17, 0.17);
      // One bass note to two of the melody, 0.34 against 0.17. Both are over before the chord at
      // 1.5.
      chips(s, 'C4 G4 C4 G4', 0.34, 0.3, { round: true });
      for (const note of ['C5', 'E5', 'G5', 'C6'])
        chip(s, 1.5, note, 1.3, { gain: 0.4, hold: 0.3, shake: 0.004 });
    },
  ],
  gameover: [
    2.1,
    (s) => {
      chips(s, 'C5 G4 E4', 0.26, 0.24, { round: true });
      // The three notes start at 0.85, 1.05 and 1.25. The last is held until 2.05, just within the
      // length of 2.1, which has to grow with any change here.
      for (const [i, note] of ['A4', 'Ab4', 'G4'].entries())
        chip(s, 0.85 + i * 0.2, note, i === 2 ? 0.8 : 0.2, { gain: 0.8, hold: 0.4 });
    },
  ],
};

// Music: one token is an eighth note; "." rests and "-" holds. Bass and chord change with the half bar.
const songs = {
  plains: {
    pace: 138,
    melody:
      'E5 - G5 C6 . B5 A5 G5 | A5 - F5 A5 . G5 - . | E5 - G5 C6 . D6 E6 C6 | D6 - B5 G5 - - . . | A5 . A5 B5 C6 - A5 . | G5 . E5 C5 E5 - G5 . | F5 E5 D5 F5 A5 - B5 - | C6 - - G5 E5 - . .',
    bass: 'C3 C3 F3 C3 C3 C3 G3 G3 F3 F3 C3 C3 D3 G3 C3 G3',
    chords: 'C5 E5 F5 E5 C5 E5 D5 D5 C5 F5 C5 E5 D5 D5 C5 D5',
    duty: 0.25,
    drums: 'x.o.x.o.',
  },
  cavern: {
    pace: 96,
    melody:
      'A4 . C5 . E5 - D5 C5 | B4 - - . E4 - . . | A4 . C5 . F5 - E5 D5 | E5 - - - . . . . | D5 . F5 . A5 - G5 F5 | E5 - C5 - A4 - . . | B4 . D5 . F5 - E5 D5 | C5 - B4 - A4 - . .',
    bass: 'A2 A2 E3 E3 A2 F3 E3 E3 D3 D3 A2 A2 B2 E3 A2 E3',
    chords: 'C5 C5 B4 B4 C5 A4 B4 B4 A4 A4 C5 C5 D5 B4 C5 B4',
    round: true,
    drums: '..o...o.',
  },
  sky: {
    pace: 120,
    melody:
      'F5 - A5 C6 - A5 F6 - | E6 - C6 G5 - - . . | D6 - Bb5 F5 - Bb5 D6 - | C6 - - - A5 - . . | Bb5 - D6 F6 - D6 Bb5 - | A5 - C6 F6 - C6 A5 - | G5 - Bb5 D6 - C6 Bb5 - | A5 - G5 - F5 - . .',
    bass: 'F3 F3 C3 C3 Bb2 Bb2 F3 F3 Bb2 Bb2 F3 F3 G3 C3 F3 C3',
    chords: 'A4 C5 G4 E5 F4 D5 A4 C5 F4 D5 A4 C5 Bb4 E5 A4 G4',
    bells: true,
    drums: 'x...o...',
  },
  fortress: {
    pace: 144,
    melody:
      'D5 . D5 F5 . E5 D5 C#5 | D5 . A4 . D5 - . . | F5 . F5 A5 . G5 F5 E5 | F5 . D5 . A4 - . . | Bb4 . D5 G5 . F5 E5 D5 | C#5 . E5 A5 . G5 F5 E5 | D5 . F5 Bb5 . A5 G5 F5 | E5 - C#5 - A4 - . .',
    bass: 'D3 D3 D3 A2 F3 F3 D3 D3 G2 G2 A2 A2 Bb2 Bb2 A2 A2',
    chords: 'A4 F4 A4 E4 C5 A4 F4 A4 Bb4 G4 E4 G4 D5 F4 E4 C#5',
    duty: 0.5,
    drums: 'x.xoxxxo',
  },
  star: {
    pace: 184,
    melody:
      'G5 B5 D6 B5 G5 B5 D6 G6 | F#6 D6 A5 D6 F#5 A5 D6 - | E6 C6 G5 C6 E5 G5 C6 E6 | D6 - B5 - A5 B5 D6 -',
    bass: 'G3 G3 D3 D3 C3 C3 G3 D3',
    chords: 'B4 D5 A4 F#5 G4 E5 B4 A4',
    duty: 0.125,
    drums: 'x.o.x.oo',
  },
};

/**
 * Lays melody, bass with chords, and drums over each other in one sound. All three count in the
 * same eighths from 0, which keeps them together.
 */
function perform(sound, { pace, melody, bass, chords, duty = 0.5, round = false, bells = false, drums }) {
  // A beat lasts 60 / pace seconds and an eighth half of that: 0.25 at a pace of 120.
  const step = 30 / pace;
  // The bar lines are only for the reader. Splitting at runs of spaces keeps the gaps they leave
  // from becoming empty tokens, which would shift everything after them.
  const tokens = melody.replaceAll('|', ' ').split(/ +/);
  for (const [i, token] of tokens.entries()) {
    if (token === '.' || token === '-') continue;
    // Counts the note and the dashes after it: "E5 - -" gives 3. Past the last token there is
    // nothing equal to a dash, so a note held at the end stops there and does not run on into the
    // beginning.
    let held = 1;
    while (tokens[i + held] === '-') held++;
    if (bells) bell(sound, i * step, token, 0.42, 0.2 + held * 0.08);
    else
      chip(sound, i * step, token, held * step * 0.95, {
        duty,
        round,
        gain: round ? 0.8 : 0.5,
        shake: held > 2 ? 0.004 : 0,
      });
  }
  // One chord note for each half bar, read by the bass note's index. Both lists therefore need the
  // same number of entries, two for each bar of the melody.
  const figure = chords.split(' ');
  for (const [half, note] of bass.split(' ').entries()) {
    const at = half * 4 * step;
    // Within the half bar's four eighths the bass takes the first and third, and the chord note
    // the second and fourth.
    chip(sound, at, note, step * 1.7, { round: true, gain: 0.9 });
    chip(sound, at + 2 * step, note, step * 0.9, { round: true, gain: 0.75 });
    for (const beat of [1, 3])
      chip(sound, at + beat * step, figure[half], step * 0.5, { duty: 0.25, gain: 0.22 });
  }
  for (let i = 0; i < tokens.length; i++) {
    // The pattern's eight signs fill one bar and then start over, also where the melody rests. An
    // x is a tone that drops quickly, an o a burst of noise, and a dot is silent.
    const drum = drums[i % drums.length];
    if (drum === 'x') chip(sound, i * step, 130, 0.09, { to: 50, round: true, gain: 0.8 });
    if (drum === 'o') noise(sound, i * step, 0.08, { gain: 0.3, dull: 0.8 });
  }
}

for (const [name, [length, play]] of Object.entries(cues)) await record(`arcade/${name}.wav`, length, play);
for (const [name, [length, play]] of Object.entries(effects))
  await record(`arcade/jumprun/${name}.mp3`, length, play);
for (const [name, song] of Object.entries(songs)) {
  // Must split the melody just as perform does. The length is then exactly that of its eighths,
  // and the loop closes on the beat: 64 of them at a pace of 120 make 16 seconds.
  const steps = song.melody.replaceAll('|', ' ').split(/ +/).length;
  await record(`arcade/jumprun/bgm-${name}.mp3`, (steps * 30) / song.pace, (sound) => perform(sound, song), {
    loops: true,
  });
}
