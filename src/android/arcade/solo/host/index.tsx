// What the solo games share.
export { Chip, ChipRow } from './Chip';
export { type Drag, Draggable } from './Draggable';
export { Figure } from './Figure';
export { fittedCell, type SoloGameProps } from './game';
export { SwipeArea } from './SwipeArea';
export type { Point } from './touches';
export { ARROWS, useKeys } from './useKeys';
export { useCleared, useReports, useStars } from './useReports';
export { useSeconds } from './useSeconds';
export { useRunning, useWait } from './useWait';
export { Verdict } from './Verdict';
