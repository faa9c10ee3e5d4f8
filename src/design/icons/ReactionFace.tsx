/*
 * Draws the picture of a reaction, or the flock's figure when the kind is 'sheep'. `fetchFaces`
 * hands the reaction pictures to `fetchArt`; the flock's art is not among them.
 */
import type { ImageSourcePropType } from 'react-native';
import { FLOCK_ART } from '@/design/art/flocks';
import { Art, fetchArt } from '@/platform/pictures/art';
import { isReaction, type ReactionKind } from './reactions';

export { REACTIONS, type ReactionKind } from './reactions';

/**
 * A kind added to `REACTIONS` does not compile until it has a picture here.
 */
const faces: Record<ReactionKind, ImageSourcePropType> = {
  smile: require('../../../assets/faces/smile.png'),
  laugh: require('../../../assets/faces/laugh.png'),
  shock: require('../../../assets/faces/shock.png'),
  sad: require('../../../assets/faces/sad.png'),
  heart: require('../../../assets/faces/heart.png'),
};

export const fetchFaces = () => fetchArt(Object.values(faces));

export interface ReactionFaceProps {
  /** A reaction, or "sheep" for a figure sent to a sleeping friend. */
  kind: ReactionKind | 'sheep' | (string & {});
  size: number;
  opacity?: number;
  /**
   * Matters only when the kind is 'sheep': it then swaps that figure for the chickens' one.
   */
  chickens?: boolean;
}

export function ReactionFace({ kind, size, opacity = 1, chickens = false }: ReactionFaceProps) {
  const flock = chickens ? FLOCK_ART.chickens : FLOCK_ART.sheep;
  // The kind may be any text, so one that `isReaction` does not know is drawn as a heart.
  const source = kind === 'sheep' ? flock.tally : faces[isReaction(kind) ? kind : 'heart'];
  return <Art source={source} width={size} height={size} opacity={opacity} />;
}
