/*
 * Draws the strip of viewers under a post: faces in up to two rows of ten cells, with the reaction
 * pill beside them. The window's width sets the size of a cell, and seerCells decides how many
 * cells hold a face, stay empty or give way to a "+n" button. Profiles and reactions go through
 * the row's actions, while the button calls the owner to show the rest.
 */
import { useContext } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { shownName } from '@/core/shownName';
import { Icon } from '@/design/controls/Icon';
import { ReactionFace } from '@/design/icons/ReactionFace';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { LabelWords } from '@/platform/text/labelWords';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { ReactionPill } from '@/timeline/atoms/ReactionPill';
import type { FeedRow, RowActions } from '@/timeline/feedRow';
import type { Seer } from '@/timeline/post';
import { PersonAvatar } from '../PersonAvatar';
import { cellSize, seerCells } from './crowd';

export interface SeersStripProps {
  /**
   * Gives the full count of viewers, which may exceed the list of seers, and the look of the
   * reactions.
   */
  row: FeedRow;
  /** Oldest first. */
  seers: Seer[];
  actions: RowActions;
  /**
   * Called by the "+n" cell, which exists only when more than 19 have seen the post.
   */
  onMore(): void;
}

const GAP = 5;

/** Those who saw the post, each with their reaction, beside the viewer's own way to react. */
export function SeersStrip({ row, seers, actions, onMore }: SeersStripProps) {
  const { token, alpha } = useZuiTheme();
  // The badges are bare Views, so their spoken labels are put through this function by hand.
  const inWords = useContext(LabelWords);
  // A tenth of what the window leaves after 127, held between 16 and 28: 26.3 in a window of 390,
  // and the full 28 from 407 up.
  const size = cellSize(useWindowDimensions().width);
  // Four viewers give 4 faces and 6 empty cells; twelve give 12 and 8; twenty-five give 19 faces
  // and "+6". If 25 have seen the post but only 3 are listed, there are 3 faces, 16 empty cells
  // and "+22", so the cells still come to 20.
  const { shown, empty, more } = seerCells(seers, row.seenCount);
  // Shared by the empty cells and the "+n" button, so that both line up with the faces. The
  // corners grow with the cell: 8.4 at a size of 28.
  const cell = { width: size, height: size, borderRadius: size * 0.3 };

  // The maximum width makes the rows break after ten. At a size of 26.3 ten cells and nine gaps
  // take 308, and the limit is 309: the spare point keeps rounding from pushing the tenth cell
  // down, yet an eleventh would never fit.
  return (
    <View style={[styles.strip, { borderColor: token('border') }]}>
      <View style={[styles.cells, { maxWidth: Math.ceil(10 * size + 9 * GAP) + 1 }]}>
        {shown.map(({ username, ...seer }) => (
          <Box key={seer.userId}>
            <PersonAvatar
              name={shownName(seer)}
              picture={mediaUrl(seer.avatarUrl ?? seer.image)}
              size={size}
              onOpen={username ? () => actions.openProfile(username) : undefined}
            />
            {seer.emoji && (
              <View role="img" aria-label={inWords(seer.emoji)} style={styles.reaction}>
                <ReactionFace kind={seer.emoji} size={14} chickens={row.chickens} />
              </View>
            )}
            {seer.screenshotted && (
              <View
                role="img"
                aria-label={inWords('Took a screenshot')}
                style={[styles.camera, { backgroundColor: token('fg') }]}
              >
                <Icon name="camera" size={9} color={token('bg')} />
              </View>
            )}
          </Box>
        ))}
        {Array.from({ length: empty }, (_, place) => (
          <Box key={place} style={[cell, { backgroundColor: alpha('fg', 0.05) }]} />
        ))}
        {more > 0 && (
          <Tap
            role="button"
            label={`${more} more viewers`}
            onPress={onMore}
            margin={8}
            style={[cell, styles.more, { backgroundColor: token('bg3') }]}
          >
            <Text size={10} weight="semibold" tone="quiet" numberOfLines={1}>{`+${more}`}</Text>
          </Tap>
        )}
      </View>
      <ReactionPill row={row} actions={actions} />
    </View>
  );
}

/**
 * The badges hang 3 outside the corners of a face, the reaction at the bottom and the camera at
 * the top, so one face can carry both. They take no touches, which leaves the whole face free to
 * open the profile.
 */
const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
    padding: 10,
    borderBottomWidth: 1,
  },
  cells: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  reaction: { position: 'absolute', right: -3, bottom: -3, pointerEvents: 'none' },
  camera: {
    position: 'absolute',
    top: -3,
    right: -3,
    width: 14,
    height: 14,
    borderRadius: 7,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  more: { alignItems: 'center', justifyContent: 'center' },
});
