// What the solo games share.

export { type Drag, Draggable } from '../../kit/Draggable';
export { Figure } from '../../kit/Figure';
export { Chip, ChipRow } from './Chip';
export { fittedCell, type SoloGameProps } from './game';
export { SwipeArea } from './SwipeArea';
export { ARROWS, useKeys } from './useKeys';
export { useCleared, useReports, useStars } from './useReports';
export { useSeconds } from './useSeconds';
export { useRunning, useWait } from './useWait';
export { Verdict } from './Verdict';
