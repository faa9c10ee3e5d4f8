export interface RecorderEvents {
  /** The recording has ended, at its limit or by `stop`. */
  onFinished(uri: string): void;
  onFailed(message: string | null): void;
}

/** Records one channel at 44,100 Hz, a new file for each `prepare`. */
export interface Recorder {
  prepare(): Promise<void>;
  record(limitSeconds: number): void;
  /** Frees the microphone; gives the file when there was a recording. */
  stop(): Promise<string | null>;
  recordedMs(): number;
  release(): void;
}
