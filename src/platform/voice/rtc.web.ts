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

export const startCallAudio = async () => {};
export const stopCallAudio = async () => {};

/** A browser tells its pages of no calls. */
export const onPhoneCall =
  (_listener: (taken: boolean) => void): (() => void) =>
  () => {};
