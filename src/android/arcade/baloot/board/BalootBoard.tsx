/*
 * Lays out the whole table: the score bar, the felt, a line for the latest event, a place for
 * calls or the turn, and the viewer's own cards. The table state comes in through props, and moves
 * go out through play; what is kept here is the short-lived notice and the open dialog. Flags
 * derived from the state decide what may be pressed, and the outcome of calls() then decides what
 * the two lines beneath the felt hold.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAfter } from '@/core/time/debounce';
import { Text } from '@/design/Text';
import { TextScaleLimit } from '@/design/TextScaleLimit';
import { HandRow } from '../../cards/HandRow';
import { EventLine, TurnClock, TurnText } from '../../cards/lines';
import { NextHand } from '../../cards/NextHand';
import { useSeating } from '../../cards/useSeating';
import { useTableDialog } from '../../cards/useTableDialog';
import { type BoardProps, eventLine } from '../../table/room';
import { Heard, RED, useArcadeCopy } from '../../ui';
import type { BalootView } from '../view';
import { Bidding, Doubling, Projects, SuitBids } from './calls';
import { Felt } from './Felt';
import { Recap } from './Recap';
import { Rules } from './Rules';
import { isHandOver, isWonByScore, openProjects, orderedHand, refusalOf } from './reading';
import { Score } from './Score';

const NOTICE_MS = 1600;
/** The scores with a doubled contract between them need this much width for text of scale 1. */
const WIDTH_PER_TEXT_SCALE = 320;

export function BalootBoard({ table, width, enabled, busy, play, onPlayer }: BoardProps<BalootView>) {
  const { copy, pick } = useArcadeCopy();
  const { viewer, seated, playing, myTeam, name } = useSeating(table);
  const { state } = table;
  const { phase } = state;
  const over = isHandOver(state);
  // The gate for bids, doubles and cards. Projects and the next hand do not pass through it, since
  // neither waits for the viewer's turn; they are held back by busy instead.
  const mayAct = seated && playing && enabled && !busy && state.turnSeat === viewer;
  const awaitsCard = mayAct && phase === 'play';
  const betweenHands = playing && phase === 'hand_end';
  const projects = seated && playing ? openProjects(state, viewer) : [];

  const [notice, setNotice] = useState<string | null>(null);
  // Setting a string equal to the present one is no change to React, so pressing the same blocked
  // card again does not by itself give this timer a new value.
  useAfter(notice, NOTICE_MS, () => setNotice(null));

  // A game won by score counts as well as an ended hand, so the dialog hook still gets a hand
  // number if the phase is no longer hand_end.
  const counted = phase === 'hand_end' || isWonByScore(state);
  const [dialog, setDialog] = useTableDialog<'rules'>(counted ? state.handNumber : null, 0);
  const close = () => setDialog(null);

  // Answers a press on a card that may not be played. Outside play, and while the viewer's own
  // move is being sent, it stays quiet; a viewer who may not act is told to wait; otherwise
  // refusalOf supplies the reason. If it gives null, null is set and an earlier notice disappears.
  function refuse(cardId: string) {
    // While one's own call or card is on its way, the page says so.
    const sending = busy && state.turnSeat === viewer;
    if (phase !== 'play' || sending) return;
    if (!mayAct) return setNotice(copy('Wait for your turn', 'انتظر دورك'));
    const refusal = refusalOf(state, viewer, cardId);
    setNotice(refusal && pick(refusal));
  }

  // One element for two places, beneath the felt and in the foot of the recap, so that both close
  // the dialog and send the same move.
  const nextHand = (
    <NextHand
      disabled={!seated || busy}
      onPress={() => {
        close();
        play({ action: 'next_hand' });
      }}
    />
  );

  // The order matters: the next hand comes first, then open projects, which show even when another
  // seat is on turn, and only then what needs the viewer's turn. Null means that there is nothing
  // to call.
  function calls() {
    if (betweenHands) return nextHand;
    if (projects.length > 0)
      return <Projects projects={projects} declared={state.myProjectDeclaration} busy={busy} play={play} />;
    if (!mayAct || phase === 'play') return null;
    // Play and hand_end have both been dealt with by here, so a phase other than double is taken
    // for a round of bidding.
    return phase === 'double' ? <Doubling play={play} /> : <Bidding state={state} play={play} />;
  }
  const called = calls();
  const event = state.events.at(-1);
  // False once the hand is over. The upper line then keeps the event even while the next-hand
  // button fills the lower one.
  const turnLine = playing && !over && <TurnLine table={table} />;

  // The text limit grows with the width: at 360 it is 360 / 320 = 1.125. It covers the scores and
  // the felt, while the calls and the hand lie outside it.
  return (
    <View style={[styles.board, { width }]}>
      <TextScaleLimit most={width / WIDTH_PER_TEXT_SCALE}>
        <Score
          state={state}
          myTeam={myTeam}
          onRules={() => setDialog('rules')}
          onRecap={state.lastHandResult ? () => setDialog('recap') : undefined}
        />
        <Felt table={table} width={width} name={name} onPlayer={onPlayer}>
          {mayAct && phase === 'bid_r2' && <SuitBids state={state} play={play} />}
        </Felt>
      </TextScaleLimit>
      {/* Calls come and go in the place of the turn, and the turn in that of the event, so that the table stands still. */}
      <View style={styles.line}>{(called && turnLine) || <EventLine table={table} silent />}</View>
      <Heard things={event ? { [`${event.at} ${event.text}`]: pick(eventLine(event)) } : {}} />
      <View style={playing && styles.controls}>{called ?? turnLine}</View>
      {seated && (
        <HandRow
          cards={orderedHand(state)}
          width={width}
          cardWidth={54}
          legal={new Set(awaitsCard ? state.legalCardIds : [])}
          waiting={awaitsCard}
          onPlay={(cardId) => play({ action: 'play_card', cardId })}
          onBlocked={refuse}
        />
      )}
      {!!notice && (
        <View style={styles.notice}>
          <Text aria-live="assertive" size={13} weight="bold" style={styles.white}>
            {notice}
          </Text>
        </View>
      )}
      {dialog === 'rules' && <Rules close={close} />}
      {dialog === 'recap' && (
        <Recap state={state} myTeam={myTeam} close={close}>
          {betweenHands && seated && nextHand}
        </Recap>
      )}
    </View>
  );
}

/**
 * Play and double have their own wording, and the remaining phases read as bidding.
 */
function TurnLine({ table }: Pick<BoardProps<BalootView>, 'table'>) {
  const { ar, copy } = useArcadeCopy();
  const { viewer, seated, name } = useSeating(table);
  const { phase, turnSeat, trickNumber } = table.state;
  const mine = seated && turnSeat === viewer;

  function text() {
    const who = name(turnSeat);
    // Looked up by position, so trickNumber counts from 0: 0 gives 1 and 7 gives 8. Each Arabic
    // digit is a single UTF-16 unit, so the same index works in both strings.
    const trick = (ar ? '١٢٣٤٥٦٧٨' : '12345678')[trickNumber];
    if (phase === 'play') {
      return mine
        ? copy('Your turn · trick {trick}/8', 'دورك · الأكلة {trick}/٨', { trick })
        : copy("{who}'s turn", 'الدور على {who}', { who });
    }
    if (phase === 'double')
      return mine ? copy('Your call', 'قرارك') : copy('{who} may double…', '{who} يقدر يدبّل…', { who });
    return mine ? copy('Your bid', 'دورك تشتري') : copy('{who} is bidding…', '{who} يقرر…', { who });
  }

  return (
    <View style={styles.turn}>
      <TurnText text={text()} mine={mine} />
      <TurnClock table={table} />
    </View>
  );
}

/**
 * The notice lies over the top of the board without taking up room, and lets presses through to
 * what is under it.
 */
const styles = StyleSheet.create({
  board: { alignSelf: 'center', gap: 8 },
  line: { minHeight: 20, justifyContent: 'center' },
  // As high as a row of calls.
  controls: { minHeight: 42, justifyContent: 'center' },
  turn: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 5 },
  notice: {
    position: 'absolute',
    top: 0,
    alignSelf: 'center',
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderRadius: 18,
    backgroundColor: RED,
    pointerEvents: 'none',
  },
  white: { color: '#FFFFFF' },
});
