/*
 * Shows the phone's live camera through expo-camera and gives the parent one method,
 * `takePicture`, by way of `ref`. Facing, flash and zoom come in as props, and the two callbacks
 * report a ready camera or one that could not start.
 */
import { Camera, CameraView } from 'expo-camera';
import { useImperativeHandle, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { isFull, NO_ROOM } from '../storage/noRoom';
import type { CameraPermission, LiveCameraProps } from './cameraTypes';

export const readCameraPermission = (): Promise<CameraPermission> => Camera.getCameraPermissionsAsync();
export const requestCameraPermission = (): Promise<CameraPermission> =>
  Camera.requestCameraPermissionsAsync();

/** Where memory is short, the photo comes out smaller instead of not at all. */
const PICTURE = { quality: 1, maxDownsampling: 4 };

/** The camera's picture, covering its parent. */
export function LiveCamera({ ref, facing, flash, zoom, onReady, onError }: LiveCameraProps) {
  const view = useRef<CameraView>(null);
  useImperativeHandle(ref, () => ({
    async takePicture() {
      try {
        // Undefined when no camera view is mounted at that moment.
        return (await view.current?.takePictureAsync(PICTURE))?.uri;
      } catch (failure) {
        // Storage is asked about only after a failure. A full one replaces the error, with the
        // first kept as `cause`; otherwise the caller gets the failure unchanged.
        throw (await isFull()) ? new Error(NO_ROOM, { cause: failure }) : failure;
      }
    },
  }));
  return (
    <CameraView
      ref={view}
      mode="picture"
      facing={facing}
      mirror={facing === 'front'}
      flash={flash ? 'on' : 'off'}
      zoom={zoom}
      onCameraReady={onReady}
      onMountError={onError}
      style={StyleSheet.absoluteFill}
    />
  );
}
