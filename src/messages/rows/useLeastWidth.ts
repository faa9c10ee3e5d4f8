import { useWindowDimensions } from 'react-native';

/** A least width for something inside a bubble, or all the room there is in a window too narrow for it. */
export function useLeastWidth(wanted: number): { minWidth: number } {
  const bubble = 0.85 * (useWindowDimensions().width - 32);
  return { minWidth: Math.min(wanted, Math.floor(bubble) - 34) };
}
