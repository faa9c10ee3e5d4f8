/*
 * Draws two one-line captions for a post: the people tagged in it and the feeling it carries. Both
 * return null when they have nothing to say, so a caller can place them without checking first.
 * The wording comes from `captionWords`, while the avatars and the reaction face are drawn here.
 */
import { StyleSheet } from 'react-native';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { font } from '@/design/fonts';
import { ReactionFace } from '@/design/icons/ReactionFace';
import { Text } from '@/design/Text';
import { inheritedDirection } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import type { FeedRow, RowActions } from '../feedRow';
import { feelingWord, taggedNames } from './captionWords';

const small = { size: 20 };

/** These lines stand on a card, unless their ink is another. */
interface Inked {
  /**
   * Both lines fall back to 'card-quiet' when this is left out.
   */
  tone?: 'card-quiet' | 'quiet';
}

interface TaggedLineProps extends Inked {
  row: FeedRow;
  actions: RowActions;
}

export function TaggedLine({ row, actions, tone = 'card-quiet' }: TaggedLineProps) {
  if (row.tagged.length === 0) return null;
  // Up to three avatars are drawn, but the words are made from the whole list: with the viewer and
  // four others tagged, three faces stand beside "you and 4 others". Avatars after the first are
  // pulled 6 to the left to overlap, and one without a handle cannot be tapped.
  return (
    <Box style={styles.tagged}>
      <Box style={styles.avatars}>
        {row.tagged.slice(0, 3).map(({ id, name, handle, avatar }, place) => (
          <Tap
            key={id}
            role="button"
            label={name}
            disabled={!handle}
            onPress={handle ? () => actions.openProfile(handle) : undefined}
            style={place > 0 && styles.overlapping}
          >
            <ZuiAvatar name={name} imageUri={avatar} metrics={small} />
          </Tap>
        ))}
      </Box>
      <Text numberOfLines={1} tone={tone} style={styles.words}>
        {'With '}
        <Text {...inheritedDirection} style={styles.strong}>
          {taggedNames(row.tagged, actions.viewerId)}
        </Text>
      </Text>
    </Box>
  );
}

export function FeelingLine({ feeling, tone = 'card-quiet' }: Pick<FeedRow, 'feeling'> & Inked) {
  // An unknown feeling still gets a line, since `feelingWord` falls back to 'loved'.
  if (!feeling) return null;
  return (
    <Box style={styles.feeling}>
      <ReactionFace kind={feeling} size={18} />
      <Text numberOfLines={1} tone={tone} style={styles.words}>
        Feeling <Text style={styles.strong}>{feelingWord(feeling)}</Text>
      </Text>
    </Box>
  );
}

/**
 * `flexShrink` on the words lets them give way to the faces, so a long line is cut short instead
 * of running past the row.
 */
const styles = StyleSheet.create({
  tagged: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  avatars: { flexDirection: 'row' },
  overlapping: { marginLeft: -6 },
  words: { ...font(13), flexShrink: 1 },
  strong: font(13, 'semibold'),
  feeling: { flexDirection: 'row', alignItems: 'center', gap: 6 },
});
