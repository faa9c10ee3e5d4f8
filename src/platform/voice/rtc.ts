import InCallManager from 'react-native-incall-manager';
import { type MediaStream, mediaDevices } from 'react-native-webrtc';

export { RTCPeerConnection } from 'react-native-webrtc';
export type Stream = MediaStream;

export const openMicrophone = (): Promise<Stream> => mediaDevices.getUserMedia({ audio: true });

/** The phone plays whatever arrives by itself. */
export const playStream = (_stream: Stream) => () => {};

/** Asking for video gives the loudspeaker; an audio call would go to the earpiece and darken the screen. */
export const startCallAudio = async () => InCallManager.start({ media: 'video' });
export const stopCallAudio = async () => InCallManager.stop();
