export interface ClippedImageProps {
  href: string;
  size: number;
  /** Path data in the drawing's units. */
  outline: string;
}
