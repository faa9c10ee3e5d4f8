export interface AudioStatus {
  playing: boolean;
  /** The position. */
  seconds: number;
  /** 0 until known. */
  duration: number;
  /** True once the sound has played to its end, until it plays again. */
  finished: boolean;
  /** True once the sound could not be loaded, until it is put in place anew. */
  failed: boolean;
}

export interface AudioPlayer {
  status(): AudioStatus;
  /** Puts another sound in place of the held one, at its beginning. */
  replace(source: string): void;
  play(): void;
  pause(): void;
  /** Lets go of the sound, which the buttons of headphones would else start again. */
  rest(): void;
  seek(seconds: number): void;
  /** Changes the speed and keeps the pitch. */
  setRate(rate: number): void;
  onStatus(listener: () => void): () => void;
  release(): void;
}

export interface AudioMode {
  allowsRecording: boolean;
  playsInSilentMode: boolean;
  shouldPlayInBackground: boolean;
  shouldRouteThroughEarpiece: boolean;
  allowsBackgroundRecording: boolean;
}
