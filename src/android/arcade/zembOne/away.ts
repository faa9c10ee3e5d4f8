import {
  type NameOf,
  type Random,
  type Seat,
  type StepResult,
  type Team,
  teamIndexOf,
  teamLabel,
} from '@/android/arcade/seats';
import { executeOneAutoZembOneTurn, stepZembOneBotsIfNeeded } from '@/android/arcade/zembOne/bots';
import { liveSeats, logged, turnTo, type ZembOneState } from '@/android/arcade/zembOne/state';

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
  const autoPlaySeats = [...new Set([...state.autoPlaySeats, turnSeat])];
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
  if (state.teamMode) return { state: forfeitTeam(state, seat, actorName) };

  const onTurn = seat === state.turnSeat;
  const without = (seats: Seat[]) => seats.filter((other) => other !== seat);
  const left = logged(
    {
      ...state,
      hands: { ...state.hands, [seat]: [] },
      forfeitedSeats: [...state.forfeitedSeats, seat],
      autoPlaySeats: without(state.autoPlaySeats),
      calledOneSeats: without(state.calledOneSeats),
      drawnCardId: onTurn ? null : state.drawnCardId,
    },
    `${actorName} forfeited the match`,
    seat,
  );

  const live = liveSeats(left);
  if (live.length > 1 && live.some((other) => !botSeats.has(other))) {
    const next = onTurn
      ? turnTo({ ...left, pendingDrawCount: 0, pendingDrawKind: null }, liveSeatAfter(left, seat), now)
      : turnTo(left, left.turnSeat, now);
    return { state: stepZembOneBotsIfNeeded(next, botSeats, nameOf, 40, now, rng) };
  }

  const winnerSeat = live.reduce((best, other) =>
    left.hands[other].length < left.hands[best].length ? other : best,
  );
  const name = nameOf?.(winnerSeat) ?? `Seat ${winnerSeat + 1}`;
  return { state: logged(finish(left, winnerSeat, null), `${name} wins by forfeit!`, winnerSeat) };
}

function forfeitTeam(state: ZembOneState, seat: Seat, actorName: string): ZembOneState {
  const winnerTeam: Team = teamIndexOf(seat) === 0 ? 1 : 0;
  const losers = state.activeSeats.filter((other) => teamIndexOf(other) !== winnerTeam);
  const winnerSeat = state.activeSeats.find((other) => teamIndexOf(other) === winnerTeam)!;
  const finished: ZembOneState = {
    ...finish(state, winnerSeat, winnerTeam),
    drawnCardId: null,
    forfeitedSeats: [...new Set([...state.forfeitedSeats, ...losers])],
    autoPlaySeats: state.autoPlaySeats.filter((other) => !losers.includes(other)),
  };
  return logged(finished, `${actorName} forfeited — ${teamLabel(winnerTeam)} wins!`, winnerSeat);
}

const finish = (state: ZembOneState, winnerSeat: Seat, winnerTeam: Team | null): ZembOneState => ({
  ...state,
  phase: 'finished',
  winnerSeat,
  winnerTeam,
  pendingDrawCount: 0,
  pendingDrawKind: null,
  turnDeadlineAt: null,
});

/** The leaver keeps a place in the circle, so the turn passes to whoever sits next. */
function liveSeatAfter(state: ZembOneState, seat: Seat): Seat {
  const { activeSeats, direction, forfeitedSeats } = state;
  const count = activeSeats.length;
  let place = activeSeats.indexOf(seat);
  do place = (place + direction + count) % count;
  while (forfeitedSeats.includes(activeSeats[place]));
  return activeSeats[place];
}
