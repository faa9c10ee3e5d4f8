/*
 * Draws the avatars of those who reacted and a chip with the number of reactions they leave out.
 * The strip's measured width goes through reactorRoom, which decides how many avatars fit and what
 * the chip counts. Each new width is stored twice: in the state, to redraw this strip, and in the
 * module, as the starting width of the next strip of its kind.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { zuiMetrics } from '@/design/controls/metrics';
import { font } from '@/design/fonts';
import { ReactionFace } from '@/design/icons/ReactionFace';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { useMeasured } from '@/platform/views/measured';
import type { FeedRow, RowActions } from '../feedRow';
import { reactorRoom } from './reactorRoom';

/**
 * Avatars, chip and the reckoning in reactorRoom share this size, so what is counted as fitting is
 * what gets drawn.
 */
const size = zuiMetrics['avatar-stack'].avatarSize;
const metrics = { size };

/** Strips of one kind are equally wide: the next one need not be drawn twice. */
const lastWidths = { bubble: 0, card: 0 };

export interface ReactorStripProps {
  row: FeedRow;
  actions: RowActions;
  /** Where the strip lies. */
  within: keyof typeof lastWidths;
}

/** Who reacted, the first one nearest to the count of the others. */
export function ReactorStrip({ row, actions, within }: ReactorStripProps) {
  const { token } = useZuiTheme();
  // For the first strip of a kind this is 0: nobody is shown, and the chip counts all the
  // reactions until the width is known.
  const [width, setWidth] = useState(lastWidths[within]);
  const measured = useMeasured((strip) => {
    lastWidths[within] = strip.width;
    setWidth(strip.width);
  });
  const { shown, overflow } = reactorRoom(row, width, size);
  // The slice comes before the reversal, so the first people are kept and the very first ends up
  // beside the chip. It also makes a copy, without which reverse would reorder the row's own list.
  // People without a handle get their place in the key, as two may share a name.
  return (
    <View {...measured} style={styles.strip}>
      {row.reactors
        .slice(0, shown)
        .reverse()
        .map(({ name, avatar, reaction, handle }, place) => (
          <Tap
            key={handle ?? `${name} ${place}`}
            role="button"
            label={name}
            hint={reaction}
            disabled={!handle}
            onPress={handle ? () => actions.openProfile(handle) : undefined}
          >
            <ZuiAvatar name={name} imageUri={avatar} metrics={metrics} />
            {reaction && (
              <Box style={styles.face}>
                <ReactionFace kind={reaction} size={12} chickens={row.chickens} />
              </Box>
            )}
          </Tap>
        ))}
      {overflow > 0 && (
        <Box style={[styles.chip, { backgroundColor: token('bg3') }]}>
          <Text numberOfLines={1} adjustsFontSizeToFit tone="quiet" style={styles.count}>
            {`+${overflow}`}
          </Text>
        </Box>
      )}
    </View>
  );
}

/**
 * The gap must equal GAP in reactorRoom, or the avatars counted as fitting would run over the edge
 * or leave room unused.
 */
const styles = StyleSheet.create({
  strip: { flexDirection: 'row', gap: 8 },
  face: { position: 'absolute', right: -3, bottom: -3 },
  chip: {
    width: size,
    height: size,
    borderRadius: size / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  count: font(10, 'semibold'),
});
