export interface MovingStyle {
  /** CSS transform text; the phone reads plain decimals only. */
  transform?: string;
  opacity?: number;
}
