import { type SkColor, Skia, SkiaPictureView } from '@shopify/react-native-skia';
import { pixelRatio } from './pixelRatio';
import type { RectCanvasProps } from './rectCanvasTypes';

const colors = new Map<number, SkColor>();

function colorOf(rgb: number, alpha: number): SkColor {
  const argb = ((alpha << 24) | rgb) >>> 0;
  if (!colors.has(argb)) colors.set(argb, Skia.Color(argb));
  return colors.get(argb)!;
}

/** A picture of sharp rectangles, a thousand and more in every frame. */
export function RectCanvas({ width, height, paint }: RectCanvasProps) {
  const ratio = pixelRatio();
  const recorder = Skia.PictureRecorder();
  const canvas = recorder.beginRecording({ x: 0, y: 0, width, height });
  const brush = Skia.Paint();
  brush.setAntiAlias(false);
  canvas.scale(1 / ratio, 1 / ratio);
  let held: SkColor | undefined;
  paint(
    (x, y, w, h, rgb, alpha) => {
      const color = colorOf(rgb, alpha);
      if (color !== held) brush.setColor(color);
      held = color;
      canvas.drawRect({ x, y, width: w, height: h }, brush);
    },
    Math.round(width * ratio),
  );
  return <SkiaPictureView picture={recorder.finishRecordingAsPicture()} style={{ width, height }} />;
}
