/*
 * Writes into the element's inline style. A property left out keeps its last value, and an opacity
 * of 0 still counts.
 */
import type { View } from 'react-native';
import type { MovingStyle } from './restyleTypes';

export function restyle(view: View | null, { transform, opacity }: MovingStyle): void {
  if (!view) return;
  const { style } = view as unknown as HTMLElement;
  if (transform !== undefined) style.transform = transform;
  if (opacity !== undefined) style.opacity = `${opacity}`;
}
