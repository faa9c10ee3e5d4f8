/*
 * Lays out a Ludo match: two badges, the grid, two more badges, then the die with its hint and
 * latest line. What the viewer may do is worked out from the table on each render, and a roll or
 * move goes out through play, so the only state kept here is whether the log is open. The same
 * events feed the announcements, the latest line and the log. A finished match adds a recap for a
 * viewer who has a seat.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { EveryTapCounts } from '@/platform/touch/secondTap';
import { TurnClock } from '../../cards/lines';
import type { Seat } from '../../seats';
import { type ArcadeRoom, type BoardProps, isPassAndPlay, seatName } from '../../table/room';
import { Card, Dialog, Heard, IconButton, RED, type Things, useArcadeCopy, useInk } from '../../ui';
import type { LudoState } from '../rules';
import { Badge } from './Badge';
import { SEAT_TINTS } from './colors';
import { Die } from './Die';
import { Grid } from './Grid';
import { lineOf, piecesHome, sixesOf, turnOf } from './scene';

export function LudoBoard(props: BoardProps<LudoState>) {
  const { table, width, enabled, busy, offline, play } = props;
  const { state, status, mySeat } = table;
  const { copy, pick } = useArcadeCopy();
  const [logOpen, setLogOpen] = useState(false);
  const playing = status === 'playing';
  // On a shared phone the hint names the player, since "Your turn" would not say whose, and no
  // rolls are announced.
  const isShared = isPassAndPlay(table, offline);
  // Undefined before the first event. The line below the hint then shows a single space, so the
  // text is not empty.
  const latest = state.events.at(-1);
  // Being busy or disabled takes away canRoll and the legal pieces but leaves mine as it is. The
  // hint therefore stays with the viewer while an action is under way.
  const { mine, canRoll, legal, movingSeat } = turnOf(table, enabled && !busy);

  // The order matters: canRoll and a filled legal list both imply mine, so they must be asked
  // before the general "Your turn". That line is left for a viewer who is on turn but cannot act
  // at the moment. The last line serves the other seats, and a shared phone between actions.
  function hint() {
    if (canRoll) return copy('Tap the die to roll', 'اضغط الزهر وارمِ');
    if (legal.length > 0) return copy('Tap a piece to move', 'اضغط على القطعة اللي تبغى تحركها');
    if (mine && !isShared) return copy('Your turn', 'دورك');
    return copy("{name}'s turn", 'الدور على {name}', { name: seatName(table, state.turnSeat) });
  }

  // Whoever has moved had rolled, and the others' dice are not worth the time. A shared phone is each player's in turn, and
  // would tell their last roll anew.
  const things: Things = {};
  // Only the last six events are looked at. For a viewer on seat 0, seat 1's roll of 4 is passed
  // over, while the move that follows it is kept.
  for (const { seq, seat, kind, ...event } of state.events.slice(-6)) {
    if (kind === 'roll' && seat !== mySeat && !isShared) continue;
    // kind was taken out of event by the destructuring, so it is put back for lineOf, which needs
    // it beside the text and the dice.
    const [who, what] = [seatName(table, seat), pick(lineOf({ kind, ...event }))];
    // The name goes in front only where the sentence lacks it, so that nobody is named twice.
    // Keyed by seq, an event keeps its key from render to render while the window of six moves on.
    things[seq] = what.includes(who) ? what : `${who}: ${what}`;
  }

  // Called with 0 and 1 above the grid and with 3 and 2 below it. Seats run clockwise from the top
  // left, so each badge stands beside its own yard.
  const badges = (left: Seat, right: Seat) => (
    <View style={styles.badges}>
      <Badge {...props} seat={left} />
      <Badge {...props} seat={right} />
    </View>
  );

  return (
    <View style={[styles.column, { width }]}>
      <Heard things={things} />
      {badges(0, 1)}
      <Grid
        state={state}
        width={width}
        movingSeat={movingSeat}
        legal={legal}
        move={(tokenIndex) => play({ action: 'move', tokenIndex })}
      />
      {badges(3, 2)}
      <View style={styles.row}>
        {/* Each roll renames the die: who rolls on quickly, in a round on one phone, would not be heard. */}
        <EveryTapCounts value>
          <Die
            value={state.dice}
            rolls={state.turnCount}
            color={SEAT_TINTS[playing ? state.turnSeat : 0]}
            canRoll={canRoll}
            roll={() => play({ action: 'roll' })}
          />
        </EveryTapCounts>
        <View style={styles.words}>
          {playing && (
            <View style={styles.hint}>
              <Text
                aria-live="polite"
                size={15}
                weight="bold"
                tone={mine ? 'accent' : 'fg'}
                style={styles.line}
              >
                {hint()}
              </Text>
              <TurnClock table={table} size={13} />
            </View>
          )}
          <Text numberOfLines={2} size={13} tone="quiet" style={styles.line}>
            {latest ? pick(lineOf(latest)) : ' '}
          </Text>
          {playing && state.consecutiveSixes === 2 && (
            <Text size={12} weight="semibold" style={[styles.line, { color: RED }]}>
              {copy('Two sixes! A third forfeits the turn.', 'ستّتين! الثالثة تضيّع دورك.')}
            </Text>
          )}
        </View>
        <IconButton icon="list" label={copy('Play-by-play', 'سجل اللعب')} onPress={() => setLogOpen(true)} />
      </View>
      {status === 'finished' && mySeat !== null && <Recap state={state} seat={mySeat} />}
      {logOpen && <Log table={table} close={() => setLogOpen(false)} />}
    </View>
  );
}

/**
 * Rendered only once the match is finished and the viewer has a seat. Captures fall back to 0 for
 * a seat without an entry. The sixes may read "≥3", because they are counted from a log that can
 * have lost its beginning. The labels serve as keys and so must differ from each other.
 */
function Recap({ state, seat }: { state: LudoState; seat: Seat }) {
  const { copy } = useArcadeCopy();
  const figures = [
    [copy('Captures', 'الأكلات'), String(state.captures[seat] ?? 0)],
    [copy('Sixes', 'الستّات'), sixesOf(state, seat)],
    [copy('Home', 'وصلت'), piecesHome(state, seat)],
  ];
  return (
    <View style={styles.recap}>
      {figures.map(([label, value]) => (
        <Card key={label} style={styles.figure}>
          <Text size={22} weight="bold" tone="fg">
            {value}
          </Text>
          <Text numberOfLines={1} size={12} weight="semibold" tone="quiet">
            {label}
          </Text>
        </Card>
      ))}
    </View>
  );
}

/**
 * Shows the newest play first. The events are copied before reversing, because reverse works in
 * place and would turn round the list in the table's state. The number at the end of a row appears
 * only for an event that carries dice.
 */
function Log({ table, close }: { table: ArcadeRoom<LudoState>; close(): void }) {
  const { copy, pick } = useArcadeCopy();
  // Passes the seat's tint through ink before it colours the number, while the dot takes the tint
  // as it is.
  const ink = useInk();
  const { events } = table.state;
  return (
    <Dialog title={copy('Play-by-play', 'سجل اللعب')} close={close}>
      {events.length === 0 && (
        <Text size={14} tone="quiet">
          {copy('No plays yet.', 'ما فيه لعب لسا.')}
        </Text>
      )}
      {[...events].reverse().map(({ seq, seat, kind, dice, ...event }) => (
        <View key={seq} style={styles.row}>
          <View style={[styles.dot, { backgroundColor: SEAT_TINTS[seat] }]} />
          <Text
            size={13}
            weight={kind === 'capture' || kind === 'win' ? 'bold' : 'regular'}
            tone="fg"
            style={[styles.words, styles.line, kind === 'capture' && { color: RED }]}
          >
            {pick(lineOf({ kind, dice, ...event }))}
          </Text>
          {!!dice && (
            <Text size={13} weight="bold" style={{ color: ink(SEAT_TINTS[seat]) }}>
              {String(dice)}
            </Text>
          )}
        </View>
      ))}
    </Dialog>
  );
}

const styles = StyleSheet.create({
  column: { alignSelf: 'center', gap: 6 },
  badges: { flexDirection: 'row', justifyContent: 'space-between' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  words: { flex: 1 },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  line: { flexShrink: 1, textAlign: 'left' },
  recap: { flexDirection: 'row', gap: 8, marginTop: 6 },
  figure: { flex: 1, alignItems: 'center', gap: 0, padding: 10 },
  dot: { width: 8, height: 8, borderRadius: 4 },
});
