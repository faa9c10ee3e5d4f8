// What the solo games share.
export { Chip, ChipRow } from './Chip';
export { type Drag, Draggable } from './Draggable';
export { clock, type SoloGameProps } from './game';
export { SwipeArea } from './SwipeArea';
export type { Point } from './touches';
export { ARROWS, useKeys } from './useKeys';
export { useCleared, useReports } from './useReports';
export { useSeconds } from './useSeconds';
