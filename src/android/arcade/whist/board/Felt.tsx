/*
 * Draws the whist table as one player sees it: the cloth, four name plates around it, the trick in
 * the middle and the turned card in a corner. Seats are turned so that the viewer sits at the
 * bottom, and that one mapping places both the plates and the played cards. Colors tell the
 * viewer's team from the other. Each plate also shows who deals, whose turn it is and, below the
 * name, the seat's bid or its number of cards.
 */
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { counted } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { MAT } from '../../cards/faces';
import { TurnClock } from '../../cards/lines';
import { OpenCard } from '../../cards/PlayingCard';
import { SeatArea } from '../../cards/SeatArea';
import { SmallPrint } from '../../cards/SmallPrint';
import { type Side, Trick } from '../../cards/Trick';
import { useMissedTrick } from '../../cards/useMissedTrick';
import type { NameOf, Seat } from '../../seats';
import type { BoardProps } from '../../table/room';
import { GOLD, TEAL, useArcadeCopy, useInk, usePanel } from '../../ui';
import { whistTeamOf } from '../cards';
import type { WhistView } from '../view';
import { Bid } from './Bid';
import { printed } from './printed';

/** From the viewer on: play runs clockwise. */
const SIDES: Side[] = ['bottom', 'left', 'top', 'right'];
const PLATE = { width: 82, height: 42 };

interface FeltProps extends Pick<BoardProps<WhistView>, 'table' | 'width' | 'onPlayer'> {
  name: NameOf;
}

export function Felt({ table, width, name, onPlayer }: FeltProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const ink = useInk();
  const { state } = table;
  // closeBidding sets this to null when there is a contract, so the corner is then empty.
  const { phase, turnedTrumpCard: turned } = state;
  // Whatever this returns is drawn in place of the current trick, together with its own winner;
  // otherwise the state's trick and winner are shown.
  const missed = useMissedTrick(state.lastTrick, state.currentTrick.length < 4);
  // Somebody without a seat looks on from seat 0, and that seat's team gets the colors of their
  // own.
  const viewer = table.mySeat ?? 0;
  // Adding 4 keeps the difference from going negative. For a viewer in seat 2, seat 3 gives 1,
  // left, and seat 1 gives 3, right.
  const sideOf = (seat: Seat) => SIDES[(seat - viewer + 4) % 4];
  const isOurs = (seat: Seat) => whistTeamOf(seat) === whistTeamOf(viewer);
  const tintOf = (seat: Seat) => (isOurs(seat) ? token('accent-ink') : ink(TEAL));
  // Null in other phases and when the table is not playing, so no plate stands out and no clock is
  // shown.
  const onTurn = table.status === 'playing' && (phase === 'play' || phase === 'bid') ? state.turnSeat : null;
  // Takes the middle of a plate and gives its top left corner. At a width of 360 the bottom plate
  // is centered on 180, 224, so it starts at 139, 203 and ends at 245, just inside the height of
  // 250.
  const around = (x: number, y: number) => ({ left: x - PLATE.width / 2, top: y - PLATE.height / 2 });
  const places: Record<Side, ViewStyle> = {
    bottom: around(width / 2, 224),
    left: around(47, 125),
    top: around(width / 2, 26),
    right: around(width - 47, 125),
  };

  // Later siblings paint over earlier ones, so the cloth has to come first. The markup calls
  // usePanel, which is a hook: an early return must not be put above it.
  return (
    <View style={{ width, height: 250 }}>
      <View style={[styles.cloth, usePanel()]}>
        <View style={styles.oval} />
      </View>
      {state.activeSeats.map((seat) => (
        <SeatArea
          key={seat}
          table={table}
          seat={seat}
          onPlayer={onPlayer}
          style={[
            styles.plate,
            places[sideOf(seat)],
            seat === onTurn
              ? { backgroundColor: token('bg3'), borderWidth: 2, borderColor: tintOf(seat) }
              : { backgroundColor: token('bg'), borderWidth: 1, borderColor: token('border') },
          ]}
        >
          <SmallPrint>
            <View style={styles.line}>
              {state.autoPlaySeats.includes(seat) && <Icon name="flash" size={10} color={tintOf(seat)} />}
              <Text numberOfLines={1} size={12} weight="bold" style={[styles.name, { color: tintOf(seat) }]}>
                {name(seat)}
              </Text>
              {seat === state.dealer && (
                <Text size={10} weight="bold" style={{ color: ink(GOLD) }}>
                  D
                </Text>
              )}
            </View>
            <View style={styles.line}>
              <Standing state={state} seat={seat} />
              {seat === onTurn && <TurnClock table={table} />}
            </View>
          </SmallPrint>
        </SeatArea>
      ))}
      <Trick
        plays={(missed?.plays ?? state.currentTrick).map(({ seat, card }) => ({ seat, card: printed(card) }))}
        name={name}
        sideOf={sideOf}
        // On a narrow phone the cards close up, to stay off the plates.
        reach={[Math.min(52, width / 2 - 112), 40]}
        cardWidth={44}
        winner={missed?.winnerSeat ?? state.trickWinnerSeat}
        awaited={phase === 'play' ? onTurn : null}
        // On the cloth, which is dark in every look.
        outline={isOurs(state.turnSeat) ? token('accent') : TEAL}
      />
      {turned && (
        <View style={styles.turned}>
          <OpenCard suit={turned.suit} rank={printed(turned).rank} width={30} />
          <SmallPrint>
            <Text size={8} weight="bold" tone="quiet">
              {copy('TURNED', 'المكشوفة')}
            </Text>
          </SmallPrint>
        </View>
      )}
    </View>
  );
}

/** What the seat has bid, or else how many cards it holds. */
function Standing({ state, seat }: { state: WhistView; seat: Seat }) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  // The seat's latest entry, looked up only during the bidding. Once play begins this is undefined
  // and the plate turns to the number of cards.
  const bid =
    state.phase === 'bid' ? state.bidHistory.filter((made) => made.seat === seat).at(-1) : undefined;
  const count = state.handCounts[seat] ?? 0;
  // A pass is stored with null for tricks and suit, so it drops through to the text below, as does
  // a seat that has not spoken yet.
  if (bid?.tricks && bid.suit)
    return <Bid tricks={bid.tricks} suit={bid.suit} color={token('fg2')} size={10} />;
  return (
    <Text numberOfLines={1} size={10} tone="quiet" style={styles.name}>
      {bid
        ? copy('Pass', 'باس')
        : copy(
            count === 1 ? '{count} card' : '{count} cards',
            counted(count, 'ورقة وحدة', 'ورقتين', '{count} أوراق', '{count} ورقة'),
            { count },
          )}
    </Text>
  );
}

/**
 * The plate takes its size from PLATE, which around also uses, so the centering holds if the size
 * changes. A line is kept to 74 of the plate's 82, and the name shrinks first, leaving room for
 * the flash and the dealer's D.
 */
const styles = StyleSheet.create({
  cloth: { position: 'absolute', inset: 0, borderRadius: 28, paddingHorizontal: 46, paddingVertical: 25 },
  oval: { flex: 1, borderRadius: 100, borderWidth: 5, borderColor: MAT, backgroundColor: MAT },
  plate: { ...PLATE, position: 'absolute', alignItems: 'center', justifyContent: 'center', borderRadius: 12 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 2, maxWidth: 74 },
  name: { flexShrink: 1 },
  turned: { position: 'absolute', left: 14, top: 10, alignItems: 'center', gap: 2 },
});
