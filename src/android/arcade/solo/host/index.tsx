// What the solo games share.

export { type Drag, Draggable } from '../../kit/Draggable';
export { Figure } from '../../kit/Figure';
export { Chip, ChipRow } from './Chip';
export { fittedCell, type SoloGameProps } from './game';
export { Shaking, useRefusals } from './Shaking';
export { SwipeArea } from './SwipeArea';
export { useDoubleTap } from './useDoubleTap';
export { useGame } from './useGame';
export { ARROW_KEYS, ARROWS, useKeys } from './useKeys';
export { Laid, useGivingWay, usePart } from './useLaidGame';
export { usePlayTime } from './usePlayTime';
export { useCleared, useReports, useStars } from './useReports';
export { useSeconds } from './useSeconds';
export { useStrokes } from './useStrokes';
export { useRunning, useWait } from './useWait';
export { Closing, Verdict } from './Verdict';
