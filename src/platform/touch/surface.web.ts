import type { KeyboardEvent, MouseEvent, WheelEvent } from 'react';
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

const STEPS: Record<string, number> = { ArrowUp: 1, ArrowRight: 1, ArrowDown: -1, ArrowLeft: -1 };

export const adjustedBy = (adjust: (step: number) => void) =>
  ({ tabIndex: 0, onKeyDown: ({ key }: KeyboardEvent) => key in STEPS && adjust(STEPS[key]) }) as ViewProps;

export const pinchedByWheel = (pinch: (factor: number) => void) =>
  ({
    // With Ctrl, and so with two fingers on a touchpad, the browser enlarges the page.
    onWheel: ({ ctrlKey, deltaY }: WheelEvent) => ctrlKey || pinch(Math.exp(-deltaY / 500)),
  }) as ViewProps;
