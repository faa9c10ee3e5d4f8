import { keepAwake } from '../system/keepAwake';

export const { RTCPeerConnection } = globalThis;
export type Stream = MediaStream;

export const openMicrophone = (): Promise<Stream> => navigator.mediaDevices.getUserMedia({ audio: true });

/** A stream stays silent until an element plays it. Answers how to stop. */
export function playStream(stream: Stream): () => void {
  const audio = new Audio();
  audio.srcObject = stream;
  // A page that uses the microphone may always play; this fails only when it is stopped before it began.
  audio.play().catch(() => {});
  return () => {
    audio.srcObject = null;
  };
}

/** Measures how loud a microphone is, from 0 to 1. Not every browser tells it of a call. */
export function meterOf(microphone: Stream, _call: RTCPeerConnection) {
  const context = new AudioContext();
  const analyser = new AnalyserNode(context);
  context.createMediaStreamSource(microphone).connect(analyser);
  const wave = new Float32Array(analyser.fftSize);
  return {
    async level(): Promise<number> {
      analyser.getFloatTimeDomainData(wave);
      return Math.max(...wave);
    },
    stop: () => void context.close(),
  };
}

let letSleep = () => {};

/** Once its screen is dark, a phone's browser may silence the page. */
export async function startCallAudio(): Promise<void> {
  letSleep = keepAwake();
}

export const stopCallAudio = async (): Promise<void> => letSleep();

/** A browser tells its pages of no calls. */
export const onPhoneCall =
  (_listener: (taken: boolean) => void): (() => void) =>
  () => {};
