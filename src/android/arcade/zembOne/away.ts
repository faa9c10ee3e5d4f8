/*
 * Handles seats that stop playing, either by missing a deadline or by leaving for good. A missed
 * turn is played automatically and the seat stays marked for auto-play. A forfeit in team mode
 * ends the match at once; otherwise the seat is emptied and play goes on while at least two seats
 * remain, one of them a person. Whenever play goes on, the bots get to move before the state is
 * returned.
 */
import {
  liveSeats,
  lostByTeamOf,
  lostFor,
  type NameOf,
  numberedSeat,
  type Seat,
  type StepResult,
  teamCalled,
  withoutSeat,
  withSeat,
} from '@/android/arcade/seats';
import { executeOneAutoZembOneTurn, stepZembOneBotsIfNeeded } from '@/android/arcade/zembOne/bots';
import { logged, turnTo, type ZembOneState } from '@/android/arcade/zembOne/state';
import type { Random } from '@/core/random';
import type { Pair } from '@/design/sentence';

const NOTHING_PENDING = { pendingDrawCount: 0, pendingDrawKind: null };

/** Acts for the seat whose deadline has passed, then lets the bots that follow move. */
export function stepAwayZembOneTurn(
  state: ZembOneState,
  botSeats: ReadonlySet<Seat>,
  awayName: string,
  nameOf?: NameOf,
  now: number = Date.now(),
  rng?: Random,
): ZembOneState {
  if (state.phase !== 'play') return state;
  const { turnSeat } = state;
  // The mark is in the state before the automatic move, so the move already runs with this seat on
  // auto-play.
  const autoPlaySeats = withSeat(state.autoPlaySeats, turnSeat);
  const played = executeOneAutoZembOneTurn(
    { ...state, autoPlaySeats },
    turnSeat,
    `${awayName} (Auto)`,
    now,
    rng,
  );
  return stepZembOneBotsIfNeeded(played, botSeats, nameOf, 40, now, rng);
}

export function applyZembOneForfeit(
  state: ZembOneState,
  seat: Seat,
  actorName: string,
  botSeats: ReadonlySet<Seat>,
  nameOf?: NameOf,
  now: number = Date.now(),
  rng?: Random,
): StepResult<ZembOneState> {
  if (state.phase === 'finished') return { state, error: 'Match is finished.' };
  if (!state.activeSeats.includes(seat)) return { state, error: 'Invalid seat.' };
  if (state.forfeitedSeats.includes(seat)) return { state, error: 'Already forfeited.' };
  // Team play returns before any hand is emptied, since the loss falls on the team as a whole.
  if (state.teamMode) {
    const lost = lostByTeamOf(seat, state);
    const over = { ...state, ...lost, ...NOTHING_PENDING, drawnCardId: null };
    return { state: logged(over, lostFor(actorName, teamCalled(lost.winnerTeam)), lost.winnerSeat) };
  }

  const onTurn = seat === state.turnSeat;
  const left = logged(
    {
      ...state,
      hands: { ...state.hands, [seat]: [] },
      forfeitedSeats: [...state.forfeitedSeats, seat],
      autoPlaySeats: withoutSeat(state.autoPlaySeats, seat),
      calledOneSeats: withoutSeat(state.calledOneSeats, seat),
      drawnCardId: onTurn ? null : state.drawnCardId,
    },
    ['{name} forfeited the match', 'انسحاب {name}', { name: actorName }],
    seat,
  );

  const live = liveSeats(left);
  // Bots alone do not play on: when the last person leaves three of them, the match is decided
  // below.
  if (live.length > 1 && live.some((other) => !botSeats.has(other))) {
    // A pending draw is dropped when the leaver was on turn, so the next seat does not inherit it.
    // When someone else was on turn it stays, and turnTo runs again for that same seat.
    const next = onTurn
      ? turnTo({ ...left, ...NOTHING_PENDING }, liveSeatAfter(left, seat), now)
      : turnTo(left, left.turnSeat, now);
    return { state: stepZembOneBotsIfNeeded(next, botSeats, nameOf, 40, now, rng) };
  }

  // The fewest cards win, and the strict comparison keeps the earlier seat on a tie: with 4, 2 and
  // 2 cards the second seat wins. The choice must be among live seats, because the leaver's
  // emptied hand would beat them all.
  const winnerSeat = live.reduce((best, other) =>
    left.hands[other].length < left.hands[best].length ? other : best,
  );
  const name = nameOf?.(winnerSeat) ?? numberedSeat(winnerSeat);
  const over = { ...left, ...NOTHING_PENDING, phase: 'finished' as const, winnerSeat, turnDeadlineAt: null };
  const line: Pair = ['{name} wins by forfeit!', 'الفوز لـ {name} بالانسحاب!', { name }];
  return { state: logged(over, line, winnerSeat) };
}

/** The leaver keeps a place in the circle, so the turn passes to whoever sits next. */
function liveSeatAfter(state: ZembOneState, seat: Seat): Seat {
  const { activeSeats, direction, forfeitedSeats } = state;
  const count = activeSeats.length;
  let place = activeSeats.indexOf(seat);
  // Adding count keeps the place from going negative: from place 0 with direction -1 and four
  // seats, (0 - 1 + 4) % 4 is 3. The step comes before the test, so the leaver is passed over, and
  // the loop ends because the caller has checked that live seats remain.
  do place = (place + direction + count) % count;
  while (forfeitedSeats.includes(activeSeats[place]));
  return activeSeats[place];
}
