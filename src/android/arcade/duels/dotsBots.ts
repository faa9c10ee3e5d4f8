// Seats played without a person: bots, players whose time ran out, and what follows when somebody leaves.

import type { Random } from '@/core/random';
import {
  botName,
  liveSeats,
  type NameOf,
  numberedSeat,
  type Seat,
  type Team,
  TURN_TIMEOUT_MS,
  teamIndexOf,
  teamLabel,
  withSeat,
} from '../seats';
import {
  adjacentBoxesForEdge,
  applyDotsMove,
  type DotsEdge,
  type DotsState,
  drawnSides,
  edgesOf,
  gridSizeOf,
  nextActiveSeat,
  sidesOfBox,
  withDotsEvent,
  withDotsTeamWinner,
  withDotsWinner,
} from './dots';

/** For every box, how many boxes hang together with it through lines still free. */
function chainSizes(state: DotsState): number[] {
  // A size of 0 marks a box not reached yet. Each box ends up with at least 1, since it counts
  // itself.
  const size = gridSizeOf(state);
  const sizes: number[] = Array(size * size).fill(0);
  for (let start = 0; start < sizes.length; start += 1) {
    if (sizes[start] > 0) continue;
    const chain = new Set([start]);
    // A set visits entries added during the loop, so this walk goes on until the chain stops
    // growing.
    for (const box of chain) {
      for (const side of sidesOfBox(box, size)) {
        // A drawn line separates its boxes; only free lines join them.
        if (edgesOf(state, side.kind)[side.index] >= 0) continue;
        for (const neighbour of adjacentBoxesForEdge(side, size)) chain.add(neighbour);
      }
    }
    for (const box of chain) sizes[box] = chain.size;
  }
  return sizes;
}

/** Completes boxes, else draws a line that gives nothing away, else opens the shortest chain. */
export function chooseSmartDotsMove(state: DotsState, random: Random = Math.random): DotsEdge | null {
  const size = gridSizeOf(state);
  // Horizontal lines come before vertical ones, each by index, and this order decides between
  // equal values.
  const free = (['h', 'v'] as const).flatMap((kind) =>
    edgesOf(state, kind).flatMap((owner, index) => (owner < 0 ? [{ kind, index }] : [])),
  );
  // Sides are counted before the new line: a box with three would be completed by it, and a box
  // with two would get its third side and be open to the next player.
  const drawn = state.boxes.map((_, box) => drawnSides(state, box));
  const candidates = free.map((edge) => {
    const beside = adjacentBoxesForEdge(edge, size);
    const completing = beside.filter((box) => drawn[box] === 3).length;
    const opening = beside.filter((box) => drawn[box] === 2).length;
    const chance = random();
    // Chance only orders lines of the same kind. Safe lines get 200 to 240, a line that opens one
    // box -100 to -85, one that opens two -200 to -185. Completing gives 1300 or 1600 and
    // overrides the rest, even when the line also opens a box.
    let value = opening === 0 ? 200 + 40 * chance : -100 * opening + 15 * chance;
    if (completing > 0) value = 1000 + 300 * completing;
    return { edge, value, firstBox: beside[0] };
  });
  if (candidates.length === 0) return null;

  // Sorting keeps the earlier line first among equals.
  candidates.sort((a, b) => b.value - a.value);
  // The best value is negative only when no line completes a box and each one gives a box away, so
  // the chain sizes are worked out just for that case.
  if (candidates[0].value < 0) {
    const sizes = chainSizes(state);
    // Both boxes beside a free line are in the same chain, so the first one is enough. Among
    // chains of equal size the order by value remains, which puts lines that open one box before
    // those that open two.
    candidates.sort((a, b) => sizes[a.firstBox] - sizes[b.firstBox]);
  }
  return candidates[0].edge;
}

/** Draws chosen lines while `mayAct` holds for the seat on turn. */
function drawLines(
  start: DotsState,
  maxLines: number,
  mayAct: (seat: Seat) => boolean,
  nameOf: NameOf,
  now: number,
  random: Random,
): DotsState {
  let state = start;
  // The seat is checked again before each line, because a completed box keeps the turn and any
  // other line passes it on.
  for (let line = 0; line < maxLines && state.phase === 'play' && mayAct(state.turnSeat); line += 1) {
    const edge = chooseSmartDotsMove(state, random);
    // There is no line to choose once all are drawn.
    if (!edge) break;
    const seat = state.turnSeat;
    const drawn = applyDotsMove(state, seat, edge.kind, edge.index, nameOf(seat), now);
    if (drawn.error) break;
    state = drawn.state;
  }
  return state;
}

/**
 * Lets bots play until the turn reaches a person, the match ends or `maxSteps` lines are drawn.
 * The limit counts lines, not turns, so a bot that keeps completing boxes uses up several. Without
 * a bot on turn the given state comes back unchanged.
 */
export function stepDotsBotsIfNeeded(
  state: DotsState,
  botSeats: ReadonlySet<Seat>,
  nameOf: NameOf = botName,
  maxSteps = 40,
  now: number = Date.now(),
  random: Random = Math.random,
): DotsState {
  const mayAct = (seat: Seat) => botSeats.has(seat) && !state.forfeitedSeats.includes(seat);
  return drawLines(state, maxSteps, mayAct, nameOf, now, random);
}

/** Plays the turn of a person whose time has run out, then the bots that follow. */
export function stepAwayDotsTurn(
  state: DotsState,
  botSeats: ReadonlySet<Seat>,
  awayName: string,
  nameOf: NameOf,
  now: number = Date.now(),
  random: Random = Math.random,
): DotsState {
  if (state.phase !== 'play') return state;
  const away = state.turnSeat;
  // The seat is noted as played automatically before its first line, so each state that follows
  // carries the mark.
  const autoPlaySeats = withSeat(state.autoPlaySeats, away);
  const autoName = () => `${awayName} (Auto)`;
  // Only the absent seat may draw here. It goes on while it completes boxes and stops with the
  // first line that passes the turn.
  const played = drawLines({ ...state, autoPlaySeats }, 26, (seat) => seat === away, autoName, now, random);
  return stepDotsBotsIfNeeded(played, botSeats, nameOf, 40, now, random);
}

/**
 * Takes a seat out of the match. In a team match this ends the game for the other team at once;
 * otherwise play goes on only if at least two seats remain and one of them is a person.
 */
export function applyDotsForfeit(
  state: DotsState,
  seat: Seat,
  actorName: string,
  botSeats: ReadonlySet<Seat>,
  nameOf?: NameOf,
  now: number = Date.now(),
  random: Random = Math.random,
): { state: DotsState; error?: string } {
  if (state.phase === 'finished') return { state, error: 'Match is already finished.' };
  if (!state.activeSeats.includes(seat)) return { state, error: 'Seat is not part of this match.' };
  if (state.forfeitedSeats.includes(seat)) return { state, error: 'You have already forfeited.' };

  // A team leaves as a whole, so the partner is marked as gone too.
  const leavers = state.teamMode
    ? state.activeSeats.filter((other) => teamIndexOf(other) === teamIndexOf(seat))
    : [seat];
  // The leavers must be recorded before a winner or the next seat is looked for, as both searches
  // skip seats listed here.
  const left: DotsState = {
    ...state,
    forfeitedSeats: [...state.forfeitedSeats, ...leavers],
    autoPlaySeats: state.autoPlaySeats.filter((other) => !leavers.includes(other)),
  };
  if (state.teamMode) {
    const team: Team = teamIndexOf(seat) === 0 ? 1 : 0;
    const won = withDotsTeamWinner(left, team);
    const text = `${actorName} forfeited — ${teamLabel(team)} wins!`;
    return { state: withDotsEvent(won, text, won.winnerSeat ?? seat, now) };
  }

  const next = withDotsEvent(left, `${actorName} forfeited the match`, seat, now);
  const remaining = liveSeats(next);
  // When seat 0 leaves seats 1 and 2 and both are bots, nobody is left to play for, and the match
  // is decided by the present scores.
  if (remaining.length > 1 && remaining.some((other) => !botSeats.has(other))) {
    // The turn moves only if the leaver held it, but whoever is on turn now gets the full time.
    if (next.turnSeat === seat) next.turnSeat = nextActiveSeat(next, seat);
    next.turnDeadlineAt = now + TURN_TIMEOUT_MS;
    // The turn may have passed to a bot, which has to play before the state is handed back.
    return { state: stepDotsBotsIfNeeded(next, botSeats, nameOf, 40, now, random) };
  }
  // A single remaining seat wins whatever its score; among several bots the one with the most
  // boxes does.
  const won = withDotsWinner(next);
  const winner = won.winnerSeat ?? seat;
  const name = nameOf?.(winner) ?? numberedSeat(winner);
  return { state: withDotsEvent(won, `${name} wins by forfeit!`, winner, now) };
}
