/*
 * Draws all strokes anew on a 2D canvas when the size, the scale or the array changes. A stroke
 * altered within the same array would not be noticed.
 */
import { useLayoutEffect, useRef } from 'react';
import type { StrokesProps } from './strokesTypes';

/** Finer than this the eye sees no gain in thin lines, and every frame costs more. */
const SHARPEST = 2;

export function Strokes({ width, height, strokes }: StrokesProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  // At a ratio of 3, a width of 100 gets 200 pixels.
  const scale = Math.min(SHARPEST, window.devicePixelRatio);
  useLayoutEffect(() => {
    const pen = canvas.current?.getContext('2d');
    if (!pen) return;
    // Replaces the former scale instead of multiplying it, so repeated drawings do not grow.
    pen.setTransform(scale, 0, 0, scale, 0, 0);
    pen.clearRect(0, 0, width, height);
    pen.lineCap = 'round';
    for (const stroke of strokes) {
      pen.strokeStyle = stroke.color;
      pen.globalAlpha = stroke.opacity;
      pen.lineWidth = stroke.width;
      pen.stroke(new Path2D(stroke.path));
    }
  }, [width, height, scale, strokes]);
  return <canvas ref={canvas} width={width * scale} height={height * scale} style={{ width, height }} />;
}
