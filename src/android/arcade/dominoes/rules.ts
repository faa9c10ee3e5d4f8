/*
 * Turns each action of a dominoes match into a new state: creating it, playing, drawing, passing,
 * starting the next round and leaving. An action that is refused comes back as the state it was
 * given plus an error text, while a bad list of seats at creation throws. Playing, drawing and
 * passing first check the turn and then rely on the same list of legal plays, so a seat can draw
 * or pass only when it has nothing to play. An emptied hand or a full circle of passes hands over
 * to the count in the round module. Unless that ends the match, the state then waits in
 * 'round_end' until a live seat asks for the next deal.
 */
import type { Random } from '@/core/random';
import { english } from '@/design/sentence';
import { liveSeats, type Seat } from '../seats';
import {
  computeDominoOpenEndsSum,
  type DominoEnd,
  type DominoMode,
  type DominoPlay,
  type DominoTile,
  dominoEndValue,
  openDominoEnds,
  withTileLaid,
} from './chain';
import { dealRound, endByBlock, endByGoingOut } from './round';
import {
  DOMINOES_TIMEOUT_MS,
  type DominoesState,
  type DominoResult,
  finishIfTarget,
  isLive,
  unitOf,
  withEvent,
  withPoints,
  withTurnPassed,
  withWinner,
} from './state';

const NOT_AT_TABLE = 'Join this table before playing.';

export function createInitialDominoesState(
  activeSeats: readonly Seat[],
  options: { mode?: DominoMode; teamMode?: boolean; nowMs?: number; random?: Random } = {},
): DominoesState {
  const { mode = 'classic', nowMs = Date.now(), random = Math.random } = options;
  const count = activeSeats.length;
  // Comparing the size of the set with the count also rejects a seat that is listed twice.
  if (count < 2 || count > 4 || new Set(activeSeats).size !== count) {
    throw new Error('Dominoes needs 2 to 4 players.');
  }
  // Teams need exactly four seats; with fewer the wish is dropped without an error.
  const teamMode = Boolean(options.teamMode) && count === 4;
  // Hands, pool and opener are placeholders that dealRound fills in. The scores are not: every
  // unit needs its 0 here, because withPoints adds to the entry and a missing one would become
  // NaN.
  const undealt: DominoesState = {
    activeSeats: [...activeSeats],
    teamMode,
    mode,
    targetScore: mode === 'all_fives' ? 150 : 100,
    round: 1,
    hands: {},
    pool: [],
    spinner: null,
    arms: { left: [], right: [], top: [], bottom: [] },
    scores: Object.fromEntries((teamMode ? [0, 1] : activeSeats).map((unit) => [unit, 0])),
    turnSeat: activeSeats[0],
    openerSeat: activeSeats[0],
    openingTileId: null,
    phase: 'play',
    winnerSeat: null,
    winnerTeam: null,
    roundResult: null,
    consecutivePasses: 0,
    turnCount: 0,
    lastPlay: null,
    events: [],
    turnDeadlineAt: null,
    autoPlaySeats: [],
    forfeitedSeats: [],
  };
  return dealRound(undealt, null, nowMs, random);
}

/**
 * Lists one entry for each pairing of tile and end, so a tile that fits two open ends appears
 * twice. Out of turn, outside play or after leaving, the list is empty, which callers must not
 * read as being stuck.
 */
export function getLegalDominoPlays(state: DominoesState, seat: Seat): DominoPlay[] {
  if (state.phase !== 'play' || seat !== state.turnSeat || !isLive(state, seat)) return [];
  const fits = (tile: DominoTile, end: DominoEnd): boolean => {
    // The centre has no pips to match: the required opening tile fits, or any tile when none is
    // required.
    if (end === 'center') return state.openingTileId === null || state.openingTileId === tile.id;
    const value = dominoEndValue(state, end);
    return tile.a === value || tile.b === value;
  };
  return openDominoEnds(state).flatMap((end) =>
    state.hands[seat].filter((tile) => fits(tile, end)).map((tile) => ({ tileId: tile.id, end })),
  );
}

/** Why this seat may not act in the round now. */
function turnRefusal(state: DominoesState, seat: Seat): string | undefined {
  // Falling through all three checks returns undefined, which means that the seat may act.
  if (state.phase !== 'play') return 'This round has finished.';
  if (!isLive(state, seat)) return NOT_AT_TABLE;
  if (seat !== state.turnSeat) return 'Wait for your turn.';
}

function playRefusal(state: DominoesState, seat: Seat, tileId: string, end: DominoEnd): string | undefined {
  const { spinner, openingTileId } = state;
  // The checks run from the plainest reason to the finest, so that the player reads the one that
  // helps. The legal plays decide; what follows them only chooses between a closed end and a wrong
  // match.
  if (!state.hands[seat].some(({ id }) => id === tileId)) return 'That tile is not in your hand.';
  if (!spinner && openingTileId !== null && tileId !== openingTileId) {
    return english('Play your opening tile [{tile}] first.', { tile: openingTileId.replace('-', '|') });
  }
  if (getLegalDominoPlays(state, seat).some((play) => play.tileId === tileId && play.end === end)) return;
  return end === 'center' || dominoEndValue(state, end) !== null
    ? 'That tile does not match that end.'
    : 'That end is not open.';
}

export function applyDominoPlay(
  state: DominoesState,
  seat: Seat,
  tileId: string,
  end: DominoEnd,
  now: number = Date.now(),
): DominoResult {
  // The turn is checked first because playRefusal reads the seat's hand and the legal plays, which
  // are empty out of turn and would give a misleading reason.
  const error = turnRefusal(state, seat) ?? playRefusal(state, seat, tileId, end);
  if (error) return { state, error };

  const hand = state.hands[seat];
  // The tile is sure to be found, as playRefusal has just looked it up by the same id.
  const tile = hand.find(({ id }) => id === tileId)!;
  let next = withTileLaid(state, tile, end, seat);
  const sum = computeDominoOpenEndsSum(next);
  // The ends are summed with the new tile in place. In all fives a sum of 15 scores 15 and one of
  // 12 scores nothing; classic play scores only at the end of a round.
  const points = state.mode === 'all_fives' && sum % 5 === 0 ? sum : 0;
  next = withPoints(next, unitOf(state, seat), points);
  // withPoints has returned a fresh object, so these assignments do not reach the caller's state.
  // The shorter hand must be set before the check for an empty one below.
  next.hands = { ...state.hands, [seat]: hand.filter((held) => held !== tile) };
  next.openingTileId = null;
  next.consecutivePasses = 0;
  next.lastPlay = { seat, tileId, end, points, at: now };
  const text = `Played [${tile.a}|${tile.b}]${points > 0 ? ` for ${points}` : ''}.`;
  next = finishIfTarget(withEvent(next, text, seat, now), seat);

  // Points for the play itself can decide the match. Going on would count the pips as well, or
  // start a new turn clock in a finished match.
  if (next.phase === 'finished') return { state: next };
  return { state: next.hands[seat].length > 0 ? withTurnPassed(next, now) : endByGoingOut(next, seat, now) };
}

export function applyDominoDraw(state: DominoesState, seat: Seat, now: number = Date.now()): DominoResult {
  const error = turnRefusal(state, seat);
  if (error) return { state, error };
  if (getLegalDominoPlays(state, seat).length > 0) return { state, error: 'Play a matching tile instead.' };
  if (state.pool.length === 0) return { state, error: 'The boneyard is empty — pass instead.' };

  // The turn stays with the seat and its clock restarts, so it draws one tile per call until
  // something fits or the pool is empty. The count of passes is already 0 here: passing needs an
  // empty pool, and a leaver who refills it resets the count.
  const [drawn, ...pool] = state.pool;
  const hands = { ...state.hands, [seat]: [...state.hands[seat], drawn] };
  const next = { ...state, pool, hands, turnDeadlineAt: now + DOMINOES_TIMEOUT_MS };
  return { state: withEvent(next, 'Drew from the boneyard.', seat, now) };
}

export function applyDominoPass(state: DominoesState, seat: Seat, now: number = Date.now()): DominoResult {
  const error = turnRefusal(state, seat);
  if (error) return { state, error };
  if (getLegalDominoPlays(state, seat).length > 0) return { state, error: 'Play a matching tile instead.' };
  if (state.pool.length > 0) return { state, error: 'Draw from the boneyard first.' };

  const consecutivePasses = state.consecutivePasses + 1;
  const next = withEvent({ ...state, consecutivePasses }, 'Passed.', seat, now);
  // A play resets the count, so reaching the number of live seats means that each has passed in a
  // row: with three seats, the third pass blocks the round.
  const blocked = consecutivePasses >= liveSeats(state).length;
  return { state: blocked ? endByBlock(next, seat, now) : withTurnPassed(next, now) };
}

export function applyDominoNextRound(
  state: DominoesState,
  seat: Seat,
  now: number = Date.now(),
  random: Random = Math.random,
): DominoResult {
  if (state.phase !== 'round_end') return { state, error: 'The next round is not ready yet.' };
  if (!isLive(state, seat)) return { state, error: NOT_AT_TABLE };
  const round = state.round + 1;
  // The last result is read before the deal clears it. A tied block has no winner, so null is
  // passed and the opener is picked by tile.
  const dealt = dealRound({ ...state, round }, state.roundResult?.winnerSeat ?? null, now, random);
  return { state: withEvent(dealt, `Round ${round} begins.`, dealt.turnSeat, now) };
}

export function applyDominoForfeit(state: DominoesState, seat: Seat, now: number = Date.now()): DominoResult {
  if (state.phase === 'finished') return { state, error: 'This match has finished.' };
  if (!isLive(state, seat)) return { state, error: NOT_AT_TABLE };

  const forfeitedSeats = [...state.forfeitedSeats, seat];
  const next = withEvent({ ...state, forfeitedSeats }, 'Left the table.', seat, now);
  // Counted on next, which already lists the seat as forfeited, so the leaver is not among those
  // remaining.
  const remaining = liveSeats(next);
  if (state.teamMode) {
    // The first leaver of a team match ends it for the other team, whatever the scores. That team
    // is still complete, so a winner is always found.
    const winner = remaining.find((other) => unitOf(state, other) !== unitOf(state, seat))!;
    return { state: withWinner(next, winner) };
  }
  if (remaining.length === 1) return { state: withWinner(next, remaining[0]) };

  // The opening tile may go back to the boneyard with the leaver: then any tile opens.
  const hand = state.hands[seat];
  const opens = seat === state.openerSeat || hand.some(({ id }) => id === state.openingTileId);
  if (opens) next.openingTileId = null;
  // The leaver's tiles go behind the pool and are drawn last. Seats that have passed may now be
  // able to draw, so the count of passes has to start again.
  next.pool = [...state.pool, ...hand];
  next.hands = { ...state.hands, [seat]: [] };
  next.consecutivePasses = 0;
  // Only a leaver whose turn it was hands it on; otherwise the current seat keeps its turn and its
  // deadline. Between rounds there is no turn to pass.
  const passesOn = state.phase === 'play' && state.turnSeat === seat;
  return { state: passesOn ? withTurnPassed(next, now) : next };
}
