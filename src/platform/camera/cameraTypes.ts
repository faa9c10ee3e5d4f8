import type { Ref } from 'react';

export interface CameraPermission {
  granted: boolean;
  /** False once only the system's settings can change it. */
  canAskAgain: boolean;
}

export interface LiveCameraHandle {
  /** The address of a photo at full quality, which is the caller's to drop with `dropScratchFile`. */
  takePicture(): Promise<string | undefined>;
}

export interface LiveCameraProps {
  ref: Ref<LiveCameraHandle>;
  /** The front camera is a mirror, in its photos too. */
  facing: 'back' | 'front';
  flash: boolean;
  /** From 0, the widest, to 1. */
  zoom: number;
  onReady(): void;
  /** The live picture cannot be had. */
  onError(): void;
}
