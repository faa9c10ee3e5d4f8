/*
 * Draws the laid tiles of a dominoes round on a mat and turns taps on the open ends into `onEnd`
 * calls. The layout is computed in its own units from the state, then one scale fits it to the
 * area, and tiles and badges are placed from the area's middle with that same scale. Nothing is
 * kept here between renders: which ends are lit and what a tap does belong to the parent.
 */
import { memo } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { CARD_FACE, MAT } from '../../cards/faces';
import { SmallPrint } from '../../cards/SmallPrint';
import { ComboBanner, Lively, useArcadeCopy, useMotion } from '../../ui';
import type { DominoEnd } from '../chain';
import type { DominoesView } from '../view';
import { DominoFace } from './DominoFace';
import { boardScale, type ChainNode, layoutDominoes, UNIT } from './layout';

/**
 * Used both to place a badge and to style it. If the two sizes differed, the clamping would let a
 * badge hang over the edge or stop short of it.
 */
const BADGE = { width: 28, height: 24 };

interface ChainProps {
  state: DominoesView;
  width: number;
  /** Where the chosen tile fits. */
  litEnds: DominoEnd[];
  onEnd(end: DominoEnd): void;
}

/** The laid tiles, with a badge at each open end. */
export function Chain({ state, width, litEnds, onEnd }: ChainProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const height = Math.round(0.42 * useWindowDimensions().height);
  // Offsets in the layout count from the middle of the area. With a width of 360 and a scale of
  // 0.5, a node at x 40 is centred at 180 + 20 = 200.
  const layout = layoutDominoes(state);
  const scale = boardScale(layout, width, height);
  const { lastPlay } = state;
  // Before anybody has played on the chain there is no last play, and the mark falls on the
  // spinner.
  const newest = lastPlay?.tileId ?? state.spinnerId;
  // The longest arm may leave a small board, but its badge stays within reach.
  const inside = (offset: number, room: number, size: number) =>
    Math.min(room - size, Math.max(0, (room - size) / 2 + offset * scale));

  return (
    <View testID="chain" style={[styles.area, { width, height, backgroundColor: token('bg2') }]}>
      <View style={styles.mat} />
      {layout.badges.map(({ end, value, x, y }) => {
        const lit = litEnds.includes(end);
        // `inside` gives the top left corner, not the centre. In a width of 360 a badge of 28 may
        // start from 0 to 332: an offset of 0 gives 166, and one of 200 at scale 1 would give 366
        // and is held at 332.
        const place = { left: inside(x, width, BADGE.width), top: inside(y, height, BADGE.height) };
        return (
          <Tap
            key={end}
            role="button"
            label={copy('Play on the {value} end', 'العب على طرف {value}', { value })}
            disabled={!lit}
            margin={14}
            onPress={() => onEnd(end)}
            style={[styles.centred, styles.badge, place, { backgroundColor: token(lit ? 'accent' : 'bg3') }]}
          >
            <SmallPrint>
              <Text size={12} weight="bold" tone={lit ? 'on-accent' : 'quiet'}>
                {String(value)}
              </Text>
            </SmallPrint>
          </Tap>
        );
      })}
      {/* Over the badges, which do not shrink with the chain. */}
      {layout.nodes.map((node) => (
        <LaidTile
          key={node.id}
          {...node}
          x={width / 2 + node.x * scale}
          y={height / 2 + node.y * scale}
          unit={UNIT * scale}
          marked={node.id === newest}
        />
      ))}
      {!state.spinner && (
        <Text size={13} weight="bold" style={styles.hint}>
          {state.openingTileId
            ? copy('The round opens with the highest double.', 'الجولة تبدأ بأعلى دبل.')
            : copy('Play any tile to start.', 'العب أي حجر عشان تبدأ.')}
        </Text>
      )}
      {lastPlay && lastPlay.points > 0 && (
        <ComboBanner
          key={lastPlay.at}
          title={copy('{points} · American', '{points} · أمريكي', { points: `+${lastPlay.points}` })}
          step={Math.round(lastPlay.points / 5)}
        />
      )}
    </View>
  );
}

/** The box around a tile keeps its size at every scale, so that the tile glides by its centre. */
const LaidTile = memo(function LaidTile({
  x,
  y,
  unit,
  marked,
  first,
  second,
  vertical,
}: ChainNode & { unit: number; marked: boolean }) {
  const { pop, slide } = useMotion();
  return (
    <Lively entering={pop} layout={slide} style={[styles.centred, styles.tile, { left: x, top: y }]}>
      <DominoFace first={first} second={second} vertical={vertical} unit={unit} marked={marked} />
    </Lively>
  );
});

/**
 * The negative margin of half the box puts a tile's centre on its `left` and `top`, so 28 must
 * follow if 56 changes. Tiles lie over the badges and take no touches, otherwise the box around a
 * small tile would swallow taps meant for an end.
 */
const styles = StyleSheet.create({
  area: { justifyContent: 'center', borderRadius: 16, overflow: 'hidden' },
  mat: { position: 'absolute', inset: 5, borderRadius: 12, backgroundColor: MAT },
  centred: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  tile: { width: 56, height: 56, margin: -28, pointerEvents: 'none' },
  badge: { ...BADGE, borderRadius: 12 },
  hint: { textAlign: 'center', padding: 16, color: CARD_FACE },
});
