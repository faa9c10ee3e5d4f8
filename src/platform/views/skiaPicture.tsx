import { type SkCanvas, Skia, SkiaPictureView } from '@shopify/react-native-skia';
import { useState } from 'react';
import { pixelsToPoint } from '../imaging/skia';
import { pixelRatio } from './pixelRatio';

interface SkiaPictureProps {
  width: number;
  height: number;
  draw(canvas: SkCanvas): void;
}

/**
 * A picture that changes many times a second. It keeps its recorder: the script engine takes each one for a megabyte, and
 * what the library's own canvas makes at every change for five, so it would do little else than tidy up.
 */
export function SkiaPicture({ width, height, draw }: SkiaPictureProps) {
  const [recorder] = useState(Skia.PictureRecorder);
  // Without bounds: by them all shapes would be sorted, which serves only pictures that are drawn in part.
  const canvas = recorder.beginRecording();
  // Of a phone that has been unfolded since, or has another display size, it would fill too little or too much.
  const growth = pixelRatio() / pixelsToPoint;
  canvas.scale(growth, growth);
  draw(canvas);
  return <SkiaPictureView picture={recorder.finishRecordingAsPicture()} style={{ width, height }} />;
}
