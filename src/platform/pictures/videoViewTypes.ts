export interface VideoViewProps {
  uri: string;
  /** It did not load, and its controls cannot help. */
  onFailed?(): void;
}
