/*
 * Lays out the whole whist table and turns the player's taps into actions. The table's state flows
 * down into the scoreboard, trump pill, felt and hand, while bids, cards and the call for the next
 * hand go back up through play. The one thing kept here is which dialog is open. Phase, seat and
 * turn together decide what stands between the felt and the hand.
 */
import { StyleSheet, View } from 'react-native';
import { HandRow } from '../../cards/HandRow';
import { EventLine, TurnText } from '../../cards/lines';
import { NextHand } from '../../cards/NextHand';
import { useSeating } from '../../cards/useSeating';
import { useTableDialog } from '../../cards/useTableDialog';
import type { BoardProps } from '../../table/room';
import { Dialog, IconButton, useArcadeCopy } from '../../ui';
import type { WhistView } from '../view';
import { BID_PANEL_HEIGHT, BidPanel } from './BidPanel';
import { Felt } from './Felt';
import { LastTrick } from './LastTrick';
import { printedHand } from './printed';
import { Recap } from './Recap';
import { Rules } from './Rules';
import { Scoreboard } from './Scoreboard';
import { Trump } from './Trump';

export function WhistBoard({ table, width, enabled, busy, play, onPlayer }: BoardProps<WhistView>) {
  const { copy } = useArcadeCopy();
  const { viewer, seated, playing, myTeam, name } = useSeating(table);
  const { state } = table;
  const { phase, lastTrick } = state;
  // Decides both which cards are legal to tap and whether the hand is shown as waiting; outside
  // the play phase the legal set is empty.
  const awaitsCard = enabled && phase === 'play';
  // Onlookers never get the button for the next hand, and neither does anyone once the table is no
  // longer playing.
  const mayDeal = seated && playing && phase === 'hand_over';

  // The number of the hand last scored, or null before there is a recap. Later tests compare with
  // null instead of relying on truthiness.
  const scored = state.handRecap?.handNumber ?? null;
  // The type names just two dialogs, yet 'recap' is opened below as well: that name comes from the
  // hook, which is given the scored hand's number.
  const [dialog, setDialog] = useTableDialog<'trick' | 'rules'>(scored, null);
  const close = () => setDialog(null);

  // One element for two places: under the felt, and in the footer of the recap dialog, where it is
  // left out while busy.
  const nextHand = (
    <NextHand
      disabled={busy}
      onPress={() => {
        // The button may have been pressed inside the recap, so the dialog is closed before the
        // next hand is asked for.
        close();
        play({ action: 'next_hand' });
      }}
    />
  );

  // Picks one thing to show, and the order matters: the bid panel on one's own turn to bid, then
  // the next-hand button, then whose turn it is. Otherwise the space stays empty.
  function controls() {
    // It stays while a bid is on its way: one that did not arrive is still chosen, and is not made anew as another.
    if (phase === 'bid' && table.isMyTurn) {
      const { highBid } = state;
      // The key changes with the high bid, say from "undefined undefined" to "7 H", so React
      // mounts a new panel and a choice made against the old bid is not carried over.
      return (
        <BidPanel
          key={`${highBid?.tricks} ${highBid?.suit}`}
          highBid={highBid}
          busy={busy}
          onBid={(choice) => play({ action: 'bid', ...choice })}
        />
      );
    }
    if (mayDeal) return nextHand;
    // From here on the phase is bid or play, the two in which turnSeat is shown as the seat to
    // act.
    if (!playing || (phase !== 'play' && phase !== 'bid')) return null;
    // Tested with seated, so that an onlooker is never told it is their turn.
    const mine = seated && state.turnSeat === viewer;
    const who = name(state.turnSeat);
    return (
      <View style={styles.turn}>
        <TurnText
          mine={mine}
          text={mine ? copy('Your turn', 'دورك') : copy("{who}'s turn", 'الدور على {who}', { who })}
        />
      </View>
    );
  }

  return (
    <View style={[styles.board, { width }]}>
      <Scoreboard state={state} myTeam={myTeam} seated={seated} />
      <View style={styles.bar}>
        <Trump state={state} name={name} />
        <View style={styles.buttons}>
          {lastTrick && (
            <IconButton
              icon="time-outline"
              label={copy('Last trick', 'آخر أكلة')}
              onPress={() => setDialog('trick')}
            />
          )}
          {scored !== null && (
            <IconButton
              icon="list"
              label={copy('Hand recap', 'ملخص الجولة')}
              onPress={() => setDialog('recap')}
            />
          )}
          <IconButton
            icon="help-circle-outline"
            label={copy('Rules', 'القوانين')}
            onPress={() => setDialog('rules')}
          />
        </View>
      </View>
      <Felt table={table} width={width} name={name} onPlayer={onPlayer} />
      {/* The felt says which cards fall. */}
      <EventLine table={table} silent={state.currentTrick.length > 0 && state.trickWinnerSeat === null} />
      {/* As high for all bids as one's own needs, so that the table stands still. */}
      <View style={playing && seated && phase === 'bid' && styles.bidding}>{controls()}</View>
      {seated && (
        <HandRow
          cards={printedHand(state.myHand)}
          width={width}
          legal={new Set(awaitsCard ? state.legalCardIds : [])}
          waiting={awaitsCard}
          onPlay={(cardId) => play({ action: 'play_card', cardId })}
        />
      )}
      {dialog === 'rules' && <Rules close={close} />}
      {dialog === 'trick' && lastTrick && <LastTrick trick={lastTrick} name={name} close={close} />}
      {dialog === 'recap' && scored !== null && (
        <Dialog
          title={copy('Hand {scored} recap', 'ملخص الجولة {scored}', { scored })}
          close={close}
          footer={mayDeal && !busy && nextHand}
        >
          <Recap state={state} myTeam={myTeam} seated={seated} />
        </Dialog>
      )}
    </View>
  );
}

/**
 * The bidding row reserves the panel's height even while others bid; without it the hand below
 * would jump at each turn.
 */
const styles = StyleSheet.create({
  board: { alignSelf: 'center', gap: 10 },
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 6 },
  buttons: { flexDirection: 'row', gap: 6 },
  bidding: { minHeight: BID_PANEL_HEIGHT, justifyContent: 'center' },
  turn: { flexDirection: 'row', justifyContent: 'center' },
});
