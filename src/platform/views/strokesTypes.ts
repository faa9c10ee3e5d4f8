export interface Stroke {
  /** In the notation of SVG. */
  path: string;
  color: string;
  opacity: number;
  width: number;
}

export interface StrokesProps {
  width: number;
  height: number;
  strokes: Stroke[];
}
