export interface Position {
  latitude: number;
  longitude: number;
  /** Radius of uncertainty in metres, when known. */
  accuracy: number | null;
}

export type PositionAccuracy = 'low' | 'balanced' | 'high';
