/*
 * Shows the nearby game: a start page until useNearby has a table, then the table itself.
 * NearbyScreen calls the hook once and hands its whole result down, so Start and Table work on the
 * same match and connection. Taps and the wish to play again go out through the table's `side`,
 * and what comes back as `match` is drawn by the board.
 */
import { StyleSheet } from 'react-native';
import { Field } from '@/design/controls/Field';
import type { Pair } from '@/design/sentence';
import { GridBoard } from '../boards/GridBoard';
import { useBoardWidth } from '../boards/useBoardWidth';
import { fullLine } from '../duels/ticTacToe';
import type { Seat } from '../seats';
import { CodeCard } from '../table/lobby/CodeCard';
import { Status } from '../table/screen/Status';
import { ArcadePage, Caption, Card, Slanted, useArcadeCopy, useStayingAwake } from '../ui';
import { CODE_LENGTH, NEARBY_GAME, type NearbyMatch } from './protocol';
import { type NearbyTable, useNearby } from './useNearby';

/**
 * Taken from the hook itself, so the props of Start and Table follow whatever it returns.
 */
type Nearby = ReturnType<typeof useNearby>;

/** Tic-tac-toe between two phones that have no connection to anything but each other. */
export function NearbyScreen() {
  const { copy } = useArcadeCopy();
  const nearby = useNearby();
  return (
    <ArcadePage title={copy('Nearby test', 'تجربة اللعب بالقرب')} notice={nearby.notice}>
      {nearby.table ? <Table {...nearby} table={nearby.table} /> : <Start {...nearby} />}
    </ArcadePage>
  );
}

/**
 * Joining needs a code of full length after trimming; its letters are not checked here. Creating a
 * table needs no code.
 */
function Start({ typed, setTyped, start }: Nearby) {
  const { copy } = useArcadeCopy();
  return (
    <>
      <Card>
        <Caption
          text={copy(
            'Tic-Tac-Toe over Bluetooth, with no internet. Keep both phones close with the app open.',
            'إكس أو بالبلوتوث بدون نت. خلّوا الجوالين قريبين والتطبيق مفتوح.',
          )}
        />
      </Card>
      <Slanted label={copy('Create table', 'افتح طاولة')} icon="bluetooth" onPress={() => start('host')} />
      <Field
        value={typed}
        onChangeText={setTyped}
        aria-label={copy('Table code', 'كود الطاولة')}
        placeholder={copy('Join code', 'كود الدخول')}
        autoCapitalize="characters"
        autoCorrect={false}
        maxLength={CODE_LENGTH}
        style={styles.code}
      />
      <Slanted
        label={copy('Join', 'ادخل')}
        icon="enter-outline"
        disabled={typed.trim().length !== CODE_LENGTH}
        onPress={() => start('guest')}
      />
    </>
  );
}

function statusOf(match: NearbyMatch | null, seat: Seat): Pair {
  if (!match) {
    // Seat 0 is the host, who waits to be found; the guest is the one who searches.
    return seat === 0
      ? ['Waiting for a player nearby…', 'ننتظر لاعب قريب…']
      : ['Looking for the table…', 'ندور على الطاولة…'];
  }
  // `over` is tested first, because `turn` says nothing about the result once a match has ended.
  if (!match.over) return match.turn === seat ? ['Your turn', 'دورك'] : ['Their turn', 'دور الثاني'];
  // Reached only when the match is over, so no winner here means a draw and not an open match.
  if (match.winner === null) return ['A draw', 'تعادل'];
  return match.winner === seat ? ['You win', 'فزت'] : ['They win', 'فاز الثاني'];
}

/**
 * Cells hold the seat + 1, so the line of winner 0 is looked up with mark 1. Without a winner
 * there is no line to show.
 */
const gridStateOf = ({ board, turn, winner }: NearbyMatch) => ({
  game: NEARBY_GAME,
  board,
  turnSeat: turn,
  winningLine: winner === null ? [] : fullLine(board, winner + 1),
});

/**
 * When the connection drops, the last board stays on view but takes no taps, and the status goes
 * back to waiting or looking. A tap counts only on this phone's own turn, and a new match can be
 * asked for only while connected.
 */
function Table({ table: { code, side }, match, connected, leave }: Nearby & { table: NearbyTable }) {
  const { copy, pick } = useArcadeCopy();
  const width = useBoardWidth();
  // In the dark a phone soon lets go of the other one, and is not found either.
  useStayingAwake(`${connected} ${match?.version}`);
  return (
    <>
      <CodeCard code={code} />
      <Status text={pick(statusOf(connected ? match : null, side.seat))} />
      {match && (
        <GridBoard
          table={{ state: gridStateOf(match) }}
          width={width}
          enabled={connected && !match.over && match.turn === side.seat}
          play={(move) => 'index' in move && side.tap(move.index)}
        />
      )}
      {connected && match?.over && (
        <Slanted label={copy('Play again', 'العب مرة ثانية')} icon="refresh" onPress={side.again} />
      )}
      <Slanted label={copy('Leave table', 'اطلع من الطاولة')} icon="close" onPress={leave} />
    </>
  );
}

const styles = StyleSheet.create({ code: { textAlign: 'center' } });
