import { addressOf } from '../storage/blobs.web';
import { needHttps } from '../system/https.web';
import { unasked } from '../system/laterScripts';
import type { Recorder, RecorderEvents } from './recorderTypes';
import { createFilteredVoiceStream } from './voiceFilter.web';

const containers = () => import('../media/containers.web');

const MICROPHONE = { audio: { channelCount: 1, sampleRate: 44_100 } };

const NO_MICROPHONE = 'No microphone is free. Connect one, or close the program that uses it, and try again.';

function close(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

/** A browser asks when the microphone is first opened. */
export async function askForMicrophone(): Promise<boolean> {
  needHttps();
  try {
    close(await navigator.mediaDevices.getUserMedia(MICROPHONE));
    return true;
  } catch (error) {
    const { name } = error as DOMException;
    if (name === 'NotAllowedError') return false;
    throw ['NotFoundError', 'NotReadableError'].includes(name) ? new Error(NO_MICROPHONE) : error;
  }
}

interface Take {
  media: MediaRecorder;
  file: Promise<string>;
  free(): void;
}

export function createRecorder({ onFinished, onFailed }: RecorderEvents): Recorder {
  let take: Take | undefined;
  /** The last recording. */
  let spoken: Promise<string> | null = null;
  let startedAt = 0;
  let limit: ReturnType<typeof setTimeout> | undefined;
  // The connection may be gone by the first take.
  unasked(containers).catch(() => {});

  /** Somebody may tap "Stop" while the browser still writes what has just ended at its limit. */
  async function stop(): Promise<string | null> {
    clearTimeout(limit);
    if (take?.media.state === 'recording') {
      take.media.stop();
      spoken = take.file;
    }
    take?.free();
    take = undefined;
    return spoken;
  }

  return {
    async prepare() {
      await stop();
      spoken = null;
      // Without it a take could not be finished, and what was said would be lost.
      await containers();
      const microphone = await navigator.mediaDevices.getUserMedia(MICROPHONE);
      const filtered = await createFilteredVoiceStream(microphone);
      const media = new MediaRecorder(filtered.stream, { audioBitsPerSecond: 96_000 });
      const file = new Promise<string>((resolve) => {
        media.ondataavailable = ({ data }) => resolve(addressOf(data));
      });
      file.then(onFinished);
      media.onerror = () => stop().then(() => onFailed(null));
      // An unplugged microphone leaves the filters running on silence.
      for (const track of microphone.getTracks()) track.onended = stop;
      const free = () => {
        filtered.cleanup();
        close(microphone);
      };
      take = { media, file, free };
    },
    record(limitSeconds) {
      take?.media.start();
      startedAt = Date.now();
      limit = setTimeout(stop, limitSeconds * 1000);
    },
    stop,
    recordedMs: () => Date.now() - startedAt,
    release: stop,
  };
}

/** The take as it is sent: filtered while it was recorded, and now in the container that its name promises. */
export async function polishVoice(uri: string): Promise<string> {
  return (await containers()).soundAsMp4(uri);
}
