import { type SkColor, Skia } from '@shopify/react-native-skia';
import { pixelRatio } from './pixelRatio';
import type { RectCanvasProps } from './rectCanvasTypes';
import { SkiaPicture } from './skiaPicture';

const colors = new Map<number, SkColor>();

function colorOf(rgb: number, alpha: number): SkColor {
  const argb = ((alpha << 24) | rgb) >>> 0;
  if (!colors.has(argb)) colors.set(argb, Skia.Color(argb));
  return colors.get(argb)!;
}

/** A picture of sharp rectangles, a thousand and more in every frame. */
export const RectCanvas = ({ width, height, paint }: RectCanvasProps) => (
  <SkiaPicture
    width={width}
    height={height}
    draw={(canvas, brush) => {
      const ratio = pixelRatio();
      brush.setAntiAlias(false);
      canvas.scale(1 / ratio, 1 / ratio);
      // For each rectangle, the canvas would else be asked for its function, and a record for its four sides, by name.
      const { drawRect } = canvas;
      const box = Skia.XYWHRect(0, 0, 0, 0);
      const { setXYWH } = box;
      let held: SkColor | undefined;
      paint(
        (x, y, w, h, rgb, alpha) => {
          const color = colorOf(rgb, alpha);
          if (color !== held) brush.setColor(color);
          held = color;
          setXYWH.call(box, x, y, w, h);
          drawRect.call(canvas, box, brush);
        },
        Math.round(width * ratio),
      );
    }}
  />
);
