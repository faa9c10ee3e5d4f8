/*
 * Puts the whole table together and turns taps into moves. State comes down through the table and
 * moves go out through play, so no card is moved here before the state changes. Kept locally are
 * the sorting of the hand and a wild card waiting for its colour. Spectators see the opponents,
 * the active colour and the piles, but no controls or hand.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { counted } from '@/design/sentence';
import { useZuiTheme } from '@/design/theme';
import { EventLine, TurnText } from '../../cards/lines';
import { Pill } from '../../cards/Pill';
import { useSeating } from '../../cards/useSeating';
import { type BoardProps, seatsAfter } from '../../table/room';
import { useArcadeCopy } from '../../ui';
import type { ZembOneView } from '../view';
import { Arena } from './Arena';
import { ColorPicker, ColorPill } from './colors';
import { Hand } from './Hand';
import { sortedCards } from './looks';
import { Opponent } from './Opponent';

export function ZembOneBoard({ table, width, enabled, busy, play, onPlayer }: BoardProps<ZembOneView>) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { viewer, seated, playing, name } = useSeating(table);
  const [byRank, setByRank] = useState(false);
  /** The wild card that waits for its colour, for as long as its turn lasts. */
  const [wild, setWild] = useState<{ id: string; turn: number } | null>(null);
  const { state } = table;
  const { myHand, turnSeat, turnCount, drawnCardId } = state;
  // The condition for acting, on which drawing, calling, passing and playing all depend. Being
  // busy is checked separately, so that the buttons stay in place, disabled, while a move is under
  // way.
  const mine = seated && playing && enabled;

  function turnLine() {
    // Arabic has separate wording for one, two, a few and many cards, so it needs more forms than
    // the English text.
    const count = myHand.length;
    if (mine)
      return copy(
        count === 1 ? 'Your turn · {count} card' : 'Your turn · {count} cards',
        counted(count, 'دورك · ورقة وحدة', 'دورك · ورقتين', 'دورك · {count} أوراق', 'دورك · {count} ورقة'),
        { count },
      );
    // Reached when it is the viewer's turn but acting is not enabled; the number of cards is then
    // left out.
    if (turnSeat === viewer) return copy('Your turn', 'دورك');
    return copy("{name}'s turn", 'الدور على {name}', { name: name(turnSeat) });
  }

  // After a draw the pile closes and the pass button appears, since drawnCardId is then set. While
  // a move is under way no ids are passed as playable, so no card is raised or can be tapped. A
  // tap on a wild card sends nothing yet: it stores the card with the current turn count, and the
  // picker shows while both counts agree. A wild kept from turn 12 is thus ignored at turn 13
  // without being cleared.
  return (
    <View style={[styles.board, { width }]}>
      <View style={styles.opponents}>
        {seatsAfter(table.seats, table.mySeat).map((player) => (
          <Opponent key={player.seatIndex} table={table} player={player} onPlayer={onPlayer} />
        ))}
      </View>
      <ColorPill table={table} />
      <Arena
        state={state}
        mayDraw={mine && !busy && !drawnCardId}
        onDraw={() => play({ action: 'draw_card' })}
      />
      <EventLine table={table} />
      {seated && playing && (
        <>
          <View style={styles.controls}>
            <View style={styles.turn}>
              <TurnText text={turnLine()} mine={turnSeat === viewer} size={13} />
            </View>
            <View style={styles.pills}>
              {mine && myHand.length <= 2 && !state.calledOneSeats.includes(viewer) && (
                <Pill
                  small
                  label={copy('Call ONE!', 'قول وان!')}
                  color={token('accent')}
                  ink={token('on-accent')}
                  disabled={busy}
                  onPress={() => play({ action: 'call_one' })}
                />
              )}
              {mine && !!drawnCardId && (
                <Pill
                  small
                  label={copy('Pass turn', 'عدّي الدور')}
                  color={token('fg')}
                  ink={token('bg')}
                  disabled={busy}
                  onPress={() => play({ action: 'pass_turn' })}
                />
              )}
              {/* Its place is its own: what ends the turn must not come under a finger that sorts. */}
              <Pill
                small
                label={byRank ? copy('Sort: rank', 'الترتيب: رقم') : copy('Sort: colour', 'الترتيب: لون')}
                onPress={() => setByRank(!byRank)}
              />
            </View>
          </View>
          <Hand
            cards={sortedCards(myHand, byRank)}
            width={width}
            playableIds={mine && !busy ? state.playableCardIds : []}
            waiting={mine}
            onPick={({ id, color }) =>
              color === 'wild' ? setWild({ id, turn: turnCount }) : play({ action: 'play_card', cardId: id })
            }
          />
        </>
      )}
      {playing && wild?.turn === turnCount && (
        <ColorPicker
          close={() => setWild(null)}
          onPick={(chosenColor) => {
            // Closes the picker without waiting for the move to be answered. The id in the next
            // line comes from this render, so clearing the state first does not lose it.
            setWild(null);
            play({ action: 'play_card', cardId: wild.id, chosenColor });
          }}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  board: { alignSelf: 'center', gap: 10 },
  opponents: { flexDirection: 'row', justifyContent: 'center', gap: 8 },
  controls: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 6,
  },
  turn: { flexDirection: 'row', flexGrow: 1, maxWidth: '100%' },
  pills: { flexDirection: 'row', gap: 6, maxWidth: '100%' },
});
