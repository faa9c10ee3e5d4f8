/*
 * Paints one game state onto a canvas whose height follows from its width, which keeps the view's
 * proportions.
 */
import { RectCanvas } from '@/platform/views/rectCanvas';
import { paintJumpRun, VIEW_H, VIEW_W } from './painter';
import type { JumpRunSkin } from './palette';
import { onPixels } from './sink';
import type { JumpRunState } from './state';

export interface JumpRunCanvasProps {
  state: JumpRunState;
  width: number;
  skin: JumpRunSkin;
  scanlines: boolean;
  /** In seconds; drives what waves and twinkles. */
  time: number;
}

/**
 * The paint callback derives its scale from the canvas's pixel count, not from the layout width.
 */
export const JumpRunCanvas = ({ state, width, skin, scanlines, time }: JumpRunCanvasProps) => (
  <RectCanvas
    width={width}
    height={(width * VIEW_H) / VIEW_W}
    paint={(fill, pixels) =>
      paintJumpRun(onPixels(fill, pixels / VIEW_W, pixels), state, skin, scanlines, time)
    }
  />
);
