/*
 * Draws the small pill on a post that opens the reaction picker. It shows the viewer's own
 * reaction if there is one and otherwise a sign of the post's audience, followed by the total when
 * that is above zero. The themed styles come from `look`, which is given the current theme at each
 * render.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { zuiLaid } from '@/design/color';
import { Icon } from '@/design/controls/Icon';
import { font } from '@/design/fonts';
import { Glyph, type GlyphName } from '@/design/icons/Glyph';
import { IdleReactionMark, PrimesMark } from '@/design/icons/marks';
import { ReactionFace } from '@/design/icons/ReactionFace';
import { Text } from '@/design/Text';
import { useZuiTheme, type ZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import type { FeedRow, RowActions } from '../feedRow';
import { G, measured } from '../geometry';

/**
 * The number says how many times the sign is drawn: the public form of an audience shows it twice,
 * the other once.
 */
const GENDER_MARKS: Record<
  string,
  readonly [sign: 'male' | 'female', count: number, color: string] | undefined
> = {
  men_only: ['male', 1, '#3B82F6'],
  men_only_public: ['male', 2, '#3B82F6'],
  girls_only: ['female', 1, '#EC4899'],
  girls_only_public: ['female', 2, '#EC4899'],
};

/**
 * Typed with undefined because the audience is a free string, so a lookup can miss.
 */
const AUDIENCE_GLYPHS: Record<string, GlyphName | undefined> = {
  lock: 'lock',
  inner_circle: 'starFilled',
  everyone: 'globe',
};

/** The sign of a post's audience; posts to friends, the usual case, show a heart instead. */
function AudienceMark({ audience = 'friends' }: Pick<FeedRow, 'audience'>) {
  // Read before the early returns, since React needs hooks to run in the same order on every
  // render.
  const { token } = useZuiTheme();
  // The marks are tried in turn: primes, then gender, then glyph. An audience found in none of
  // them, 'friends' included, ends at `IdleReactionMark`.
  if (audience === 'primes') return <PrimesMark size={14} />;
  const gender = GENDER_MARKS[audience];
  if (gender) {
    // 'men_only_public' gives a count of 2, so the same icon element is placed twice side by side.
    const [sign, count, color] = gender;
    const mark = <Icon name={sign} size={11} color={color} />;
    return count === 1 ? (
      mark
    ) : (
      <Box style={styles.signs}>
        {mark}
        {mark}
      </Box>
    );
  }
  const glyph = AUDIENCE_GLYPHS[audience];
  return glyph ? <Glyph name={glyph} size={14} color={token('fg3')} opacity={0.5} /> : <IdleReactionMark />;
}

/**
 * Depends on both geometry and theme, so colours must be taken from the `theme` argument and not
 * from a value fixed at import.
 */
const look = measured((theme: ZuiTheme) => ({
  styles: StyleSheet.create({
    pill: {
      width: G.pillWidth,
      height: G.pillHeight,
      borderRadius: G.pillRadius,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 4,
      // Nothing shines through: it also lies on pictures, and on cards that are dark in a light look.
      backgroundColor: zuiLaid(theme.alpha('bg3', 0.6), theme.token('bg2')),
      boxShadow: '0px 1px 3px rgba(0, 0, 0, 0.07)',
    },
  }),
  count: { ...font(10, 'semibold'), color: theme.token('quiet') },
  pressed: { backgroundColor: theme.token('bg4'), transform: [{ scale: 0.94 }] },
}));

export interface ReactionPillProps {
  row: FeedRow;
  actions: RowActions;
  style?: StyleProp<ViewStyle>;
}

/** Opens the reaction picker beside itself; broadcasts take no reactions. */
export function ReactionPill({ row, actions, style }: ReactionPillProps) {
  // The theme hook has to stay above the return for broadcasts, or the number of hooks would
  // change if a row became one.
  const { styles: themed, count, pressed } = look(useZuiTheme());
  if (row.isBroadcast) return null;
  // `onPressAt` passes the pill on to `openPicker`, which is how the picker learns where to open.
  // The label speaks the total even when it is 0, while the visible number is left out then.
  return (
    <Tap
      role="button"
      label={`React or reply. ${row.reactionCount}`}
      hint={row.viewerReaction}
      onPressAt={(pill) => actions.openPicker(row, pill)}
      margin={8}
      style={[themed.pill, style]}
      pressedStyle={pressed}
    >
      {row.viewerReaction ? (
        <ReactionFace kind={row.viewerReaction} size={14} chickens={row.chickens} />
      ) : (
        <AudienceMark audience={row.audience} />
      )}
      {row.reactionCount > 0 && <Text style={count}>{`${row.reactionCount}`}</Text>}
    </Tap>
  );
}

const styles = StyleSheet.create({ signs: { flexDirection: 'row' } });
