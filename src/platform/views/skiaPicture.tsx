import { type SkCanvas, Skia, SkiaPictureView, type SkPaint } from '@shopify/react-native-skia';
import { useState } from 'react';

interface SkiaPictureProps {
  width: number;
  height: number;
  /** The brush is the one of the drawing before. */
  draw(canvas: SkCanvas, brush: SkPaint): void;
}

/**
 * A picture that changes many times a second. It keeps its tools: the script engine takes each recorder for a megabyte,
 * and what the library's own canvas makes at every change for five, so it would do little else than tidy up.
 */
export function SkiaPicture({ width, height, draw }: SkiaPictureProps) {
  const [{ recorder, brush }] = useState(() => ({ recorder: Skia.PictureRecorder(), brush: Skia.Paint() }));
  // Without bounds: by them all shapes would be sorted, which serves only pictures that are drawn in part.
  draw(recorder.beginRecording(), brush);
  return <SkiaPictureView picture={recorder.finishRecordingAsPicture()} style={{ width, height }} />;
}
