export const CAPTURE_KINDS = ['screenshot', 'recording'] as const;
export type CaptureKind = (typeof CAPTURE_KINDS)[number];
