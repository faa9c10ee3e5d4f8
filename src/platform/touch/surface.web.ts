import type { MouseEvent, WheelEvent } from 'react';
import { StyleSheet, type ViewProps, type ViewStyle } from 'react-native';

export const touchSurface: ViewStyle = StyleSheet.create({
  surface: {
    pointerEvents: 'box-only',
    touchAction: 'none',
    userSelect: 'none',
    cursor: 'pointer',
  } as object,
}).surface;

/** A click that no finger or mouse made counts no presses. */
export const activatedBy = (activate: () => void) =>
  ({ onClick: (event: MouseEvent) => event.detail === 0 && activate() }) as ViewProps;

export const pinchedByWheel = (pinch: (factor: number) => void) =>
  ({ onWheel: (event: WheelEvent) => pinch(Math.exp(-event.deltaY / 500)) }) as ViewProps;
