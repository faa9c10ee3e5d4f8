import { Skia, type SkPaint } from '@shopify/react-native-skia';
import { pixelRatio } from './pixelRatio';
import type { RectCanvasProps } from './rectCanvasTypes';
import { SkiaPicture } from './skiaPicture';

const brushes = new Map<number, SkPaint>();

function brushOf(rgb: number, alpha: number): SkPaint {
  const argb = ((alpha << 24) | rgb) >>> 0;
  const held = brushes.get(argb);
  if (held) return held;
  const brush = Skia.Paint();
  brush.setAntiAlias(false);
  brush.setColor(Skia.Color(argb));
  brushes.set(argb, brush);
  return brush;
}

/** A picture of sharp rectangles, a thousand and more in every frame. */
export const RectCanvas = ({ width, height, paint }: RectCanvasProps) => (
  <SkiaPicture
    width={width}
    height={height}
    draw={(canvas) => {
      const ratio = pixelRatio();
      canvas.scale(1 / ratio, 1 / ratio);
      // For each rectangle, the canvas would else be asked for its function, and a record for its four sides, by name.
      const { drawRect } = canvas;
      const box = Skia.XYWHRect(0, 0, 0, 0);
      const { setXYWH } = box;
      paint(
        (x, y, w, h, rgb, alpha) => {
          setXYWH.call(box, x, y, w, h);
          drawRect.call(canvas, box, brushOf(rgb, alpha));
        },
        Math.round(width * ratio),
      );
    }}
  />
);
