/*
 * Turns what is known of an arcade table into the words and flags of its invitation card. The
 * flags are worked out first, and `status`, `line` and `action` read them in a fixed order, where
 * the earlier test wins. It keeps no state and takes its language from the chooser, so the same
 * input gives the same card.
 */
import { GAME_NAMES, isArcadeGame, socialWin } from '@/android/arcade/catalogue';
import { type ArcadeRoom, calledAt, isOpenlyOnTurn } from '@/android/arcade/table/room';
import { SIDE_WON } from '@/android/arcade/table/screen/standing';
import type { CopyChooser } from '@/design/copy';

export type InvitedRoom = Pick<
  ArcadeRoom,
  | 'status'
  | 'game'
  | 'code'
  | 'maxPlayers'
  | 'seats'
  | 'mySeat'
  | 'allowSpectators'
  | 'isMyTurn'
  | 'canJoin'
  | 'winnerSeat'
  | 'state'
>;

/**
 * A larger table gets no dots at all, not a shortened row: with eight places `dots` is empty.
 */
const MOST_DOTS = 6;

/** The words of a table's card. Without a room nothing is known of the table yet, unless it is `gone`. */
export function inviteOf(
  room: InvitedRoom | undefined,
  gone: boolean,
  { copy, pick }: Pick<CopyChooser, 'copy' | 'pick'>,
) {
  const closed = gone || room?.status === 'canceled';
  const finished = room?.status === 'finished';
  // Not the bare `isMyTurn`: in a game of mafia the card says "Live" even when it is the reader's
  // turn.
  const isOnTurn = room !== undefined && isOpenlyOnTurn(room);
  // Needs a reader without a seat; somebody who plays at the table is offered "Open", not "Watch".
  const watchable = room?.status === 'playing' && room.mySeat === null && room.allowSpectators;
  const seated = room?.seats.length ?? 0;
  const table = copy('Table', 'طاولة');

  function status() {
    if (closed) return copy('Closed', 'مسكّرة');
    if (!room) return table;
    if (room.status === 'lobby')
      return copy('Open · {seated}/{maxPlayers}', 'مفتوحة · {seated}/{maxPlayers}', {
        seated,
        maxPlayers: room.maxPlayers,
      });
    if (finished) return copy('Finished', 'خلصت');
    if (isOnTurn) return copy('Your turn', 'دورك');
    return watchable ? copy('Watch live', 'تفرّج مباشر') : copy('Live', 'شغالة');
  }

  // A side's win comes before a single winner, so a mafia table with `winnerSeat: 2` still reads
  // "The town won". The winner is found by seat number, not by position in the list; a null
  // `winnerSeat` matches nobody and leaves the code of the table.
  function line() {
    if (closed) return copy('Table closed', 'تسكّرت الطاولة');
    if (!room) return copy('Tap to open the table', 'اضغط تفتح الطاولة');
    const side = finished && socialWin(room);
    if (side) return pick(SIDE_WON[side.team]);
    const winner = finished && room.seats.find(({ seatIndex }) => seatIndex === room.winnerSeat);
    return winner
      ? copy('{winner} won', 'فاز {winner}', { winner: calledAt(winner) })
      : copy('Code {code}', 'الكود {code}', { code: room.code });
  }

  // Knows nothing of closed tables; the result below replaces it with null for those.
  function action() {
    if (room?.canJoin) return copy('Join', 'ادخل');
    if (watchable) return copy('Watch', 'تفرّج');
    return finished ? copy('View', 'شوف') : copy('Open', 'افتح');
  }

  // With four places and two seated this gives true, true, false, false.
  const places = room && room.maxPlayers <= MOST_DOTS ? room.maxPlayers : 0;
  return {
    closed,
    game: room && isArcadeGame(room.game) ? pick(GAME_NAMES[room.game]) : table,
    status: status(),
    highlighted: !closed && (!room || room.status === 'lobby' || isOnTurn),
    /** For each place at the table, whether it is taken. */
    dots: Array.from({ length: places }, (_, place) => !closed && place < seated),
    line: line(),
    action: closed ? null : action(),
  };
}
