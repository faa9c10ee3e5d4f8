import type { AudioMode } from '@/platform/audio/audioTypes';

export { VOICE_STUDIO_BANDS } from '@/platform/audio/voiceBands';
export { createFilteredVoiceStream } from '@/platform/audio/voiceFilter';

export const PLAYBACK_AUDIO_MODE: AudioMode = {
  allowsRecording: false,
  playsInSilentMode: true,
  // The app itself falls silent when it is left. Else the phone would pause too, and play on by itself at the return.
  shouldPlayInBackground: true,
  shouldRouteThroughEarpiece: false,
  allowsBackgroundRecording: false,
};
export const RECORDING_AUDIO_MODE: AudioMode = { ...PLAYBACK_AUDIO_MODE, allowsRecording: true };

export const VOICE_PLAYBACK_RATES = [1, 1.5, 2];

export function nextPlaybackRate(rate: number): number {
  return VOICE_PLAYBACK_RATES[VOICE_PLAYBACK_RATES.indexOf(rate) + 1] ?? 1;
}

export const formatPlaybackRate = (rate: number): string => `${rate === 1.5 ? rate : Math.round(rate)}×`;

export function formatVoiceDuration(seconds: number): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.round(seconds)) : 0;
  const padded = (value: number) => String(value).padStart(2, '0');
  return `${padded(Math.floor(whole / 60))}:${padded(whole % 60)}`;
}

/** The heights (0 to 1) of a voice note's drawn waveform: made up, but the same for a seed everywhere. */
export function voiceWaveformBars(seed: string, count = 30): number[] {
  let state = 2166136261;
  for (let i = 0; i < seed.length; i += 1) state = Math.imul(state ^ seed.charCodeAt(i), 16777619) >>> 0;
  return Array.from({ length: count }, (_, i) => {
    const t = i / Math.max(1, count - 1);
    const envelope = Math.min(1, 7 * Math.min(t, 1 - t) + 0.22);
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    const random = ((state >>> 8) % 100) / 100;
    return Math.min(1, Math.max(0.18, (0.24 + 0.76 * random) * envelope));
  });
}
