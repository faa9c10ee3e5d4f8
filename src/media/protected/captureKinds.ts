export const CAPTURE_KINDS = ['screenshot', 'recording'] as const;
export type CaptureKind = (typeof CAPTURE_KINDS)[number];

/** Told of every protected post that was on the screen. */
export interface SentCapture {
  action: CaptureKind;
}
