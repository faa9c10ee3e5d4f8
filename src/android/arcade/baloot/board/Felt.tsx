/*
 * Draws the cloth with a plate for each active seat around it, and in the middle either the floor
 * card of the bidding or the trick. Seats are turned so that the viewer sits at the bottom, and
 * one function maps seat to side for plates and played cards alike. A trick that was just taken is
 * held back for a moment; while it is there it replaces the current plays and brings a badge with
 * its winner and points.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useAfter } from '@/core/time/debounce';
import { Text } from '@/design/Text';
import { MAT } from '../../cards/faces';
import { OpenCard } from '../../cards/PlayingCard';
import { SeatArea } from '../../cards/SeatArea';
import { type Side, Trick } from '../../cards/Trick';
import { useMissedTrick } from '../../cards/useMissedTrick';
import type { NameOf, Seat } from '../../seats';
import type { BoardProps } from '../../table/room';
import { GOLD, Lively, useArcadeCopy, useMotion } from '../../ui';
import { balootTeamOf } from '../cards';
import type { BalootView } from '../view';
import { Plate } from './Plate';
import { isBidding, isHandOver } from './reading';

/** From the viewer on: play runs counter-clockwise. */
const SIDES: Side[] = ['bottom', 'right', 'top', 'left'];
const PLATE_WIDTH = 108;
const TAKEN_TRICK_MS = 1200;

interface FeltProps extends Pick<BoardProps<BalootView>, 'table' | 'width' | 'onPlayer'> {
  name: NameOf;
  /** Lies under the floor card. */
  children?: ReactNode;
}

/** The trick that was just taken, while it stays on the cloth. */
function useTakenTrick(state: BalootView) {
  const { trickNumber, currentTrick, lastTrick, phase } = state;
  // The trick number whose wait is over. Starting at 0, it leaves nothing to hold for a board that
  // opens during trick 0.
  const [settled, setSettled] = useState(0);
  useAfter(trickNumber, TAKEN_TRICK_MS, () => setSettled(trickNumber));
  const missed = useMissedTrick(lastTrick, currentTrick.length > 0);
  // Holds the last trick until settled catches up with trickNumber. When the number goes from 2 to
  // 3, settled is still 2 and the trick stays; after 1200 ms settled becomes 3 and the cloth
  // clears. A new card ends the wait early, and useMissedTrick then decides what is shown.
  const stays =
    currentTrick.length === 0 && !isBidding(state) && phase !== 'double' && settled !== trickNumber;
  return stays ? lastTrick : missed;
}

export function Felt({ table, width, name, onPlayer, children }: FeltProps) {
  const { copy, line } = useArcadeCopy();
  const { pop } = useMotion();
  const { state } = table;
  const { floorCard, phase } = state;
  const taken = useTakenTrick(state);
  // Someone without a seat looks on from seat 0.
  const viewer = table.mySeat ?? 0;
  // Adding 4 keeps the remainder from going negative. For viewer 3, seat 0 gives (0 - 3 + 4) % 4 =
  // 1, the right, and seat 2 gives 3, the left.
  const sideOf = (seat: Seat) => SIDES[(seat - viewer + 4) % 4];
  // Null when nobody is to move, which takes the highlight off the plates and the awaited place
  // out of the trick.
  const onTurn = table.status === 'playing' && !isHandOver(state) ? state.turnSeat : null;
  const centred = { left: (width - PLATE_WIDTH) / 2, width: PLATE_WIDTH };
  // On a narrow phone the side plates give way to the trick.
  const beside = { top: 125, width: Math.min(PLATE_WIDTH, width / 2 - 71) };
  // The side plates reach their full 108 from a width of 358 on, as 358 / 2 - 71 = 108. At 320
  // they get 89 each, which leaves 142 between them for the trick.
  const places: Record<Side, ViewStyle> = {
    bottom: { ...centred, bottom: 0 },
    right: { ...beside, right: 0 },
    top: { ...centred, top: 0 },
    left: { ...beside, left: 0 },
  };

  // The children show only together with the floor card, so suit bids passed in disappear with it.
  return (
    <View style={{ width, height: 310 }}>
      <View style={styles.cloth}>
        <View style={styles.seam} />
      </View>
      {state.activeSeats.map((seat) => (
        <SeatArea
          key={seat}
          table={table}
          seat={seat}
          onPlayer={onPlayer}
          style={[styles.plate, places[sideOf(seat)]]}
        >
          <Plate
            state={state}
            seat={seat}
            name={name(seat)}
            ours={balootTeamOf(seat) === balootTeamOf(viewer)}
            onTurn={seat === onTurn}
            side={sideOf(seat)}
          />
        </SeatArea>
      ))}
      {isBidding(state) && floorCard ? (
        <View style={styles.floor}>
          <Text numberOfLines={1} size={10} weight="bold" style={styles.gold}>
            {phase === 'bid_r1' ? copy('FLOOR CARD', 'ورقة الأرض') : copy('ROUND 2', 'الدور الثاني')}
          </Text>
          <OpenCard key={floorCard.id} suit={floorCard.suit} rank={floorCard.rank} width={54} marked />
          {children}
        </View>
      ) : (
        <Trick
          plays={taken?.plays ?? state.currentTrick}
          name={name}
          sideOf={sideOf}
          reach={[50, 44]}
          cardWidth={46}
          winner={taken?.winnerSeat ?? null}
          beatenOpacity={0.7}
          awaited={phase === 'play' ? onTurn : null}
          outline="rgba(255,255,255,0.35)"
        />
      )}
      {taken && (
        <Lively entering={pop} style={styles.badge}>
          <Text numberOfLines={1} size={12} weight="bold" style={styles.gold}>
            {line('{name} {points}', { name: name(taken.winnerSeat), points: `+${taken.points}` })}
          </Text>
        </Lively>
      )}
    </View>
  );
}

/**
 * Inset by 40 in a box 310 high, the cloth is 230 high, and the plates at the edges of the box
 * begin outside its rim.
 */
const styles = StyleSheet.create({
  cloth: {
    position: 'absolute',
    inset: 40,
    borderRadius: 26,
    borderWidth: 2,
    borderColor: GOLD,
    backgroundColor: MAT,
    boxShadow: 'inset 0px 0px 44px rgba(0,0,0,0.5)',
  },
  seam: { flex: 1, margin: 7, borderRadius: 18, borderWidth: 1, borderColor: 'rgba(217,165,32,0.25)' },
  plate: { position: 'absolute', alignItems: 'center', gap: 3 },
  floor: { position: 'absolute', top: 105, alignSelf: 'center', minWidth: 80, alignItems: 'center', gap: 5 },
  gold: { color: GOLD },
  badge: {
    position: 'absolute',
    top: 144,
    alignSelf: 'center',
    maxWidth: 170,
    paddingHorizontal: 9,
    paddingVertical: 3,
    borderRadius: 12,
    backgroundColor: 'rgba(0,0,0,0.6)',
  },
});
