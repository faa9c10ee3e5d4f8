import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import type { Point } from '@/platform/geometryTypes';
import { Tap } from '@/platform/touch/tap';
import { distance } from '@/platform/touch/touches';
import { Lively, useMotion, usePanel } from '../../ui';
import { useDoubleTap, useStrokes } from '../host';
import { DOCK_HEIGHT, dockSlot, placesOf, type TokenPlace, tokenPicked, tokenSize } from './places';
import { DOCK, TOKEN_KINDS, type TrioState } from './rules';
import { Token } from './Token';

/** Far less than from one free token to the next. */
const isSamePlace = (one: Point, other: Point) => distance(one, other) < 16;

export interface PileProps extends Pick<TrioState, 'pile' | 'dock' | 'over'> {
  width: number;
  height: number;
  onPick(id: number): void;
}

/**
 * The board with its layers of tokens, and the dock under it. Against the clock two thumbs take turns, and a phone would
 * give both taps to the token of the first: so the board reads them itself. Keys and screen readers press the tokens.
 */
export const Pile = memo(function Pile({ pile, dock, over, width, height, onPick }: PileProps) {
  const { token } = useZuiTheme();
  const panel = usePanel();
  const borderColor = token(dock.length >= DOCK - 1 ? 'accent' : 'border');
  const places = placesOf({ pile, dock }, width, height);
  const isDoubleTap = useDoubleTap(isSamePlace);
  const touches = useStrokes((from, to) => {
    const picked = tokenPicked(from, to, places);
    if (picked && !isDoubleTap(from)) onPick(picked.id);
  });
  return (
    <View style={{ width, height: dockSlot(0, width, height).top + DOCK_HEIGHT }}>
      <View style={[panel, styles.ground, { height }]} />
      {Array.from({ length: DOCK }, (_, slot) => (
        <View key={slot} style={[panel, styles.slot, dockSlot(slot, width, height), { borderColor }]} />
      ))}
      {places.map((place) => (
        <LaidToken key={place.id} {...place} box={tokenSize(width)} over={over} onPick={onPick} />
      ))}
      {!over && <View {...touches} style={[styles.board, { height, zIndex: places.length }]} />}
    </View>
  );
});

interface LaidTokenProps extends TokenPlace, Pick<PileProps, 'over' | 'onPick'> {
  /** The view keeps its size in the dock, so that it only has to move. */
  box: number;
}

const LaidToken = memo(function LaidToken(props: LaidTokenProps) {
  const { id, kind, x, y, size, order, lies, box, over, onPick } = props;
  const { pop, unfold, burst } = useMotion();
  return (
    <Lively
      entering={pop}
      layout={unfold}
      exiting={burst}
      style={[styles.token, { left: x - box / 2, top: y - box / 2, width: box, height: box, zIndex: order }]}
    >
      <Tap
        role={lies === 'docked' ? undefined : 'button'}
        label={TOKEN_KINDS[kind].icon}
        disabled={lies !== 'free' || over}
        onPress={() => onPick(id)}
        style={styles.centered}
      >
        <Token kind={kind} size={size} dim={lies === 'covered'} />
      </Tap>
    </Lively>
  );
});

const styles = StyleSheet.create({
  ground: { borderRadius: 16 },
  board: { position: 'absolute', left: 0, top: 0, right: 0 },
  slot: { position: 'absolute', borderRadius: 12 },
  token: { position: 'absolute' },
  centered: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
