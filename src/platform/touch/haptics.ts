import { Vibration } from 'react-native';

/** Screens outside the arcade call `vibrateFor` of '@/core/sounds', which asks the reader's switches. */
export const vibrate = (ms: number): void => Vibration.vibrate(ms);
