/** The small marks beside a person's name and on their portrait. */
import { useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { SealMark, type ShownSeal, sealLabel, shownSeals } from '@/core/seals';
import { useCopy } from '@/design/copy';
import { ReactionFace } from '@/design/icons/ReactionFace';
import { isReaction } from '@/design/icons/reactions';
import { Art } from '@/platform/pictures/art';
import { Picture } from '@/platform/pictures/picture';
import { type Sealed, teamSlug } from './profile';

/**
 * The bundler resolves an image `require` at build time, so the path has to stay a literal.
 */
const CROWN = require('../../assets/seals/godmother-crown.png');
const LOGO_HEIGHT = 18;

/**
 * The order here is the order in which the seals are drawn. `as const` keeps the flag names
 * literal, so `person[flag]` type-checks.
 */
const OLDER_FLAGS = [
  ['verifiedManagement', 'team'],
  ['verifiedIT', 'it'],
  ['verifiedInvestor', 'investor'],
  ['verifiedTester', 'tester'],
] as const;

/**
 * An empty `seals` array is truthy, so it too overrides the flags. Without `seals`, a person with
 * the management and tester flags gets 'team', then 'tester'.
 */
export const sealsOf = (person: Sealed): ShownSeal[] =>
  person.seals
    ? shownSeals(person.seals)
    : OLDER_FLAGS.flatMap(([flag, seal]) => (person[flag] ? { seal } : []));

/**
 * Judged by these two flags alone, whatever `seals` holds; investors and testers do not count.
 */
export const isStaff = (person: Sealed): boolean => Boolean(person.verifiedManagement || person.verifiedIT);

export function ProfileBadges({ profile, size = 18 }: { profile: Sealed; size?: number }) {
  const { copy } = useCopy();
  const seals = sealsOf(profile);
  if (seals.length === 0) return null;
  return (
    <View style={styles.badges}>
      {seals.map((shown) => (
        <SealMark key={shown.seal} shown={shown} size={size} label={sealLabel(shown, copy)} />
      ))}
    </View>
  );
}

/** A team's logo, as wide as it turns out to be. */
export function FanSeal({ name }: { name: string }) {
  // Until the picture loads, the logo is a square of 18 by 18. A file of 300 by 150 then gives a
  // ratio of 2 and a width of 36. Sizes of zero are ignored, as dividing by them would give no
  // usable width.
  const [ratio, setRatio] = useState(1);
  return (
    <Picture
      uri={mediaUrl(`/teams/${teamSlug(name)}.png`)}
      label={name}
      fit="contain"
      onLoad={(width, height) => width > 0 && height > 0 && setRatio(width / height)}
      style={{ width: LOGO_HEIGHT * ratio, height: LOGO_HEIGHT }}
    />
  );
}

/** A godmother's crown, at a place of the portrait that it stands in. */
export function Crown({ seals, width, place }: { seals?: string[]; width: number; place: ViewStyle }) {
  // Either godmother seal is enough, and having both still draws one crown. The picture is held at
  // 3 to 2, so a width of 30 gives a height of 20. Touches pass through to the portrait below.
  if (!seals?.some((seal) => seal === 'godmother' || seal === 'godmother-wand')) return null;
  return (
    <View pointerEvents="none" style={[styles.over, place]}>
      <Art source={CROWN} width={width} height={Math.round(width / 1.5)} />
    </View>
  );
}

/**
 * `isReaction` also narrows the type for `ReactionFace`; null, undefined or an unknown mood draws
 * nothing.
 */
export function MoodFace({ mood, size }: { mood?: string | null; size: number }) {
  if (!isReaction(mood)) return null;
  return (
    <View pointerEvents="none" style={[styles.over, styles.mood]}>
      <ReactionFace kind={mood} size={size} />
    </View>
  );
}

const styles = StyleSheet.create({
  badges: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  over: { position: 'absolute' },
  mood: { right: -4, bottom: -4 },
});
