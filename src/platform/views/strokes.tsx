import { PaintStyle, Skia, StrokeCap } from '@shopify/react-native-skia';
import { SkiaPicture } from './skiaPicture';
import type { StrokesProps } from './strokesTypes';

/** Lines with round ends that change many times a second: a canvas draws them without a bitmap in between. */
export const Strokes = ({ width, height, strokes }: StrokesProps) => (
  <SkiaPicture
    width={width}
    height={height}
    draw={(canvas) => {
      const brush = Skia.Paint();
      brush.setStyle(PaintStyle.Stroke);
      brush.setStrokeCap(StrokeCap.Round);
      for (const stroke of strokes) {
        const line = Skia.Path.MakeFromSVGString(stroke.path);
        if (!line) continue;
        brush.setColor(Skia.Color(stroke.color));
        brush.setAlphaf(stroke.opacity);
        brush.setStrokeWidth(stroke.width);
        canvas.drawPath(line, brush);
      }
    }}
  />
);
