// The arcade's own kit: all that screens, boards and solo games are drawn from.
export { useCopy as useArcadeCopy } from '@/design/copy';
export { Lively } from '@/platform/motion/lively';
export { ArcadePage } from './kit/ArcadePage';
export { Coin } from './kit/Coin';
export { Countdown } from './kit/Countdown';
export { ComboBanner, ParticleBurst } from './kit/celebrations';
export { GOLD, GREEN, ON_GOLD, RED, SEAT_COLORS, seatColor, TEAL } from './kit/colors';
export {
  Banner,
  Caption,
  Card,
  Choices,
  IconButton,
  Slant,
  Slanted,
  TextButton,
  useInk,
  usePanel,
} from './kit/controls';
export { combo, type SoundCue, sfx } from './kit/cues';
export { CenteredCard, Dialog } from './kit/Dialog';
export { DIFFICULTY_NAMES, DifficultyChoices } from './kit/DifficultyChoices';
export { GameTile } from './kit/GameTile';
export { Heard, Spoken, type Things } from './kit/Heard';
export { PersonChoice } from './kit/PersonChoice';
export { type ArcadeSettings, buzz, setSetting, settings, useSettings } from './kit/settingsStore';
export { useCueOn } from './kit/useCueOn';
export { useMotion, useStill } from './kit/useMotion';
export { useStayingAwake } from './kit/useStayingAwake';
