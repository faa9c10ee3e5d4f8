/*
 * Paints rectangles on a 2D canvas whose bitmap counts in pixels of the display, again after every
 * render. The colour texts are kept in one map for all canvases.
 */
import { useLayoutEffect, useRef } from 'react';
import type { RectCanvasProps } from './rectCanvasTypes';

const colors = new Map<number, string>();

function colorOf(rgb: number, alpha: number): string {
  // Multiplied, since a shift by 8 bits would turn negative from red 128 on. 0xff0000 with alpha
  // 128 gives "#ff000080".
  const rgba = rgb * 256 + alpha;
  if (!colors.has(rgba)) colors.set(rgba, `#${rgba.toString(16).padStart(8, '0')}`);
  return colors.get(rgba)!;
}

export function RectCanvas({ width, height, paint }: RectCanvasProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const pixelsWide = Math.round(width * devicePixelRatio);
  useLayoutEffect(() => {
    const brush = canvas.current?.getContext('2d', { alpha: false });
    if (!brush) return;
    let held = '';
    paint((x, y, w, h, rgb, alpha) => {
      const color = colorOf(rgb, alpha);
      // Setting a colour makes the browser parse it, so a run of rectangles in one colour sets it
      // once.
      if (color !== held) brush.fillStyle = color;
      held = color;
      brush.fillRect(x, y, w, h);
    }, pixelsWide);
  });
  return (
    <canvas
      ref={canvas}
      width={pixelsWide}
      height={Math.round((pixelsWide * height) / width)}
      style={{ width, height, imageRendering: 'pixelated' }}
    />
  );
}
