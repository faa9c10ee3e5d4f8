// The two sides of a nearby match, apart from whatever carries their messages.
import type { DuelState } from '../duels/duelState';
import type { Seat } from '../seats';
import { createOfflineTable, type OfflineRoom, playOffline } from '../table/offlineRoom';
import { NEARBY_GAME, type NearbyMatch, type NearbyMessage, VERSION } from './protocol';

/**
 * What a side needs from outside: a way to the other phone and a place to show the match.
 */
export interface Outlets {
  send(message: NearbyMessage): void;
  /** The other phone is there, and this is how the match stands. */
  show(match: NearbyMatch): void;
}

export interface Side {
  seat: Seat;
  connected(): void;
  hear(message: NearbyMessage): void;
  tap(index: number): void;
  again(): void;
}

/**
 * Two seats and no bots, so both are played by people.
 */
const deal = () =>
  createOfflineTable(
    { game: NEARBY_GAME, bots: false, difficulty: 'normal', players: 2, teams: false, rules: '' },
    { you: '', bot: '', player: '' },
  );

export function hostSide({ send, show }: Outlets): Side {
  let table = deal();

  function publish(next: OfflineRoom) {
    // Stored before anything is shown or sent, so an answer is checked against the new version.
    table = next;
    const { turnSeat: turn, winnerSeat: winner, version } = table;
    const match = {
      board: (table.state as DuelState).board,
      turn,
      winner,
      over: table.status === 'finished',
      version,
    };
    show(match);
    send({ t: 'state', v: VERSION, ...match });
  }

  function play(seat: Seat, index: number) {
    // A move that breaks the rules leaves the table as it was, and nothing is sent.
    const played = playOffline(table, seat, { action: 'move', index });
    if (!played.error) publish(played.table);
  }

  function again() {
    // Ignored during a match, so neither phone can wipe a running board.
    if (table.status === 'finished') publish(deal());
  }

  return {
    seat: 0,
    // The guest speaks first.
    connected() {},
    hear(message) {
      // Sends the match as it stands, so a guest who joins again carries on where it was.
      if (message.t === 'join') publish(table);
      else if (message.t === 'again') again();
      else if (message.t === 'move' && message.version === table.version) play(1, message.index);
    },
    tap: (index) => play(0, index),
    again,
  };
}

export function guestSide({ send, show }: Outlets): Side {
  // The version of the last board heard; two quick taps carry the same one, so the host plays at
  // most one.
  let version = 0;
  return {
    seat: 1,
    connected: () => send({ t: 'join', v: VERSION }),
    hear(message) {
      if (message.t !== 'state') return;
      version = message.version;
      show(message);
    },
    tap: (index) => send({ t: 'move', index, version }),
    again: () => send({ t: 'again' }),
  };
}
