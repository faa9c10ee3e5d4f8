export interface VoiceBand {
  type: 'highpass' | 'peaking' | 'highshelf';
  frequency: number;
  gain?: number;
  Q: number;
}

/** Takes rumble and boxiness out of a voice and brings its words forward. */
export const VOICE_STUDIO_BANDS: readonly VoiceBand[] = [
  // biome-ignore lint/suspicious/noApproximativeNumericConstant: a setting like the others, not a root
  { type: 'highpass', frequency: 90, Q: 0.707 },
  { type: 'peaking', frequency: 300, gain: -2.5, Q: 1 },
  { type: 'peaking', frequency: 3500, gain: 3, Q: 1 },
  { type: 'peaking', frequency: 6800, gain: -4, Q: 0.6 },
  { type: 'highshelf', frequency: 10000, gain: 1.5, Q: 0.7 },
];
