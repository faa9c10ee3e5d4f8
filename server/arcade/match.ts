// A match from its deal to its end. Everything here changes the table that it is given, inside the caller's
// transaction, so that a move, its version and its coins are one.
import { randomInt } from 'node:crypto';
import { isOnlineOnly } from '@/android/arcade/catalogue';
import type { Seat, StepResult } from '@/android/arcade/seats';
import type { TurnState } from '@/android/arcade/table/game';
import { betweenRounds, type TableMove, type TableState } from '@/android/arcade/table/room';
import { seeded } from '@/core/random';
import { clock, HOUR } from '../base/clock';
import { Refusal } from '../base/refusal';
import type { Store } from '../base/store';
import { GAMES } from './games';
import type { Sitting } from './games/game';
import { isUnplayed, payOut, returnFees, takeFees } from './stakes';
import { dealOf, nextVersion, peopleOf, playersOf, type Sitter, type Table, versionFor } from './table';

/** A game of secret roles could go round for ever once everybody has walked away. */
const ABANDONED_AFTER = HOUR;

/** They are about the seat and not about the position, so they hold whatever has happened meanwhile. */
const SEAT_MOVES = ['forfeit', 'resume', 'toggle_auto', 'declare_projects', 'leave_whisper'];

/** Everybody may ask for the next deal. Whoever asks while it is made finds it there. */
const DEALS = ['next_round', 'next_hand'];

/** Hands are worth coins, so nobody may be able to work out the next deal from the last. */
const unforeseeable = () => randomInt(2 ** 32) / 2 ** 32;

function sittingAt({ seats, turnMs, seed, steps }: Table, now = clock.now()): Sitting {
  return {
    now,
    random: seed === undefined ? unforeseeable : seeded(seed * 100_003 + steps),
    nameOf: (seat) => seats.find(({ seatIndex }) => seatIndex === seat)?.name ?? '',
    bots: seats.flatMap(({ seatIndex, userId }): Seat[] => (userId === null ? [seatIndex] : [])),
    turnMs,
  };
}

/** Takes the match one step on, and works out when the server must look at it again. */
export async function advance(store: Store, table: Table, match: TableState): Promise<void> {
  const game = GAMES[table.game];
  // Where everybody acts at once, the others' moves do not overtake one's own: only the end of the phase does.
  if (!isOnlineOnly(table.game) || match.phase !== table.match?.phase) table.movesFrom = nextVersion(table);
  table.steps += 1;
  table.match = match;
  for (const person of peopleOf(table)) person.couldMove ||= game.mayMove(match, person.seatIndex);

  const at = sittingAt(table);
  const outcome = game.outcome(match);
  if (outcome && isUnplayed(table)) return cancel(store, table);
  if (outcome) {
    Object.assign(table, { status: 'finished', outcome, finishedAt: at.now });
    return payOut(store, table, outcome.winners);
  }
  const bot = game.bot(match, at);
  if (bot && table.botsHurry) return advance(store, table, bot.step());
  // A bot that is already waiting is not put off by what people do meanwhile.
  table.botAt = bot ? (table.botAt ?? at.now + bot.pause) : undefined;
  table.dueAt = table.botAt ?? game.deadline(match);
}

export async function startMatch(store: Store, table: Table): Promise<void> {
  await takeFees(store, table);
  table.status = 'playing';
  table.startedAt = clock.now();
  table.places = playersOf(table).map(({ seatIndex }) => seatIndex);
  await advance(store, table, GAMES[table.game].deal(dealOf(table), sittingAt(table)));
}

export async function cancel(store: Store, table: Table): Promise<void> {
  if (table.status === 'playing') await returnFees(store, table);
  table.status = 'canceled';
  table.finishedAt = clock.now();
}

function accepted({ state, error }: StepResult<TableState>): TableState {
  if (error) throw new Refusal(422, error);
  return state;
}

export async function play(store: Store, table: Table, sitter: Sitter, move: TableMove): Promise<void> {
  const { match, status, movesFrom } = table;
  if (!match || status !== 'playing') {
    throw new Refusal(409, status === 'lobby' ? 'This match has not started yet.' : 'This match is over.');
  }
  if (sitter.hasLeft) throw new Refusal(409, 'You have left this match.');
  const isAside = SEAT_MOVES.includes(move.action);
  const isDeal = DEALS.includes(move.action);
  const isStale =
    typeof move.version === 'number' &&
    (move.version < movesFrom || move.version > versionFor(table, sitter));
  if (isStale && !isAside) {
    if (isDeal && !betweenRounds(match.phase)) return;
    throw new Refusal(409, 'The table has moved on. Have another look.');
  }

  const game = GAMES[table.game];
  const { phase, turnSeat } = match as TurnState;
  sitter.unnoticed = (sitter.unnoticed ?? 0) + 1;
  if (move.action === 'forfeit') {
    sitter.hasLeft = true;
    const next = accepted(game.forfeit(match, sitter.seatIndex, sittingAt(table)));
    await advance(store, table, next);
  } else {
    const next = accepted(game.act(match, sitter.seatIndex, move, sittingAt(table)));
    sitter.hasMoved ||= !isAside && !isDeal;
    await advance(store, table, next);
  }
  // Nothing that others do meanwhile overtakes the move of whoever is still on turn.
  const now = table.match as TurnState;
  const isSameTurn = now.phase === phase && now.turnSeat === turnSeat;
  if (isSameTurn && (isAside || sitter.seatIndex !== turnSeat)) table.movesFrom = movesFrom;
  if (table.status === 'playing' && peopleOf(table).every(({ hasLeft }) => hasLeft))
    await cancel(store, table);
}

/** The step that nobody asks for: a bot's, or the one that a deadline makes. `now` may lie ahead, to skip a wait. */
export function stepUnasked(store: Store, table: Table, now = clock.now()): Promise<void> {
  const game = GAMES[table.game];
  const at = sittingAt(table, now);
  const match = table.match!;
  table.botAt = undefined;
  return advance(store, table, game.bot(match, at)?.step() ?? game.timeUp(match, at));
}

/** After a time without a server. What somebody decides meanwhile still holds. */
export async function beginTurnAnew(store: Store, table: Table): Promise<void> {
  const { movesFrom } = table;
  table.botAt = undefined;
  table.touchedAt = clock.now();
  await advance(store, table, GAMES[table.game].anew(table.match!, sittingAt(table)));
  table.movesFrom = movesFrom;
}

export const isOutOfMatch = ({ game, status, match }: Table, { seatIndex }: Sitter): boolean =>
  (status === 'playing' && match && GAMES[game].isOut?.(match, seatIndex)) === true;

export const isAbandoned = (table: Table): boolean =>
  isOnlineOnly(table.game) && clock.now() - table.touchedAt >= ABANDONED_AFTER;
