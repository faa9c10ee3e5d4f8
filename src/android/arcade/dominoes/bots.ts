import type { Random } from '@/core/random';
import { liveSeats, type Seat } from '../seats';
import type { DominoPlay } from './chain';
import {
  applyDominoDraw,
  applyDominoNextRound,
  applyDominoPass,
  applyDominoPlay,
  getLegalDominoPlays,
} from './rules';
import { type DominoesState, unitOf } from './state';

/** Ends the round if it can, else takes the most points, else sheds its heaviest tile. */
export function chooseBotPlay(state: DominoesState, seat: Seat, legalPlays: DominoPlay[]): DominoPlay {
  const unit = unitOf(state, seat);
  const values = legalPlays.map(({ tileId, end }) => {
    const after = applyDominoPlay(state, seat, tileId, end, 0).state;
    const { a, b } = state.hands[seat].find(({ id }) => id === tileId)!;
    const weight = (a + b) / 100 + (a === b ? 0.05 : 0);
    return after.scores[unit] - state.scores[unit] + weight + (after.phase === 'play' ? 0 : 1000);
  });
  return legalPlays[values.indexOf(Math.max(...values))];
}

/** One tile laid or drawn, or a pass, for the seat on turn. */
function botAction(state: DominoesState, now: number): DominoesState {
  const seat = state.turnSeat;
  const legalPlays = getLegalDominoPlays(state, seat);
  if (legalPlays.length > 0) {
    const { tileId, end } = chooseBotPlay(state, seat, legalPlays);
    return applyDominoPlay(state, seat, tileId, end, now).state;
  }
  return (state.pool.length > 0 ? applyDominoDraw : applyDominoPass)(state, seat, now).state;
}

/** One action per call. Names are taken for the shape that all bot steps share: events carry seats. */
export function stepDominoBotsIfNeeded(
  state: DominoesState,
  botSeats: ReadonlySet<Seat>,
  _nameOf?: (seat: Seat) => string,
  now: number = Date.now(),
  random: Random = Math.random,
): DominoesState {
  if (state.phase === 'round_end') {
    const live = liveSeats(state);
    const onlyBots = live.every((seat) => botSeats.has(seat));
    return onlyBots ? applyDominoNextRound(state, live[0], now, random).state : state;
  }
  return state.phase === 'play' && botSeats.has(state.turnSeat) ? botAction(state, now) : state;
}

/** One action for the seat whose time has run out, or the next deal when nobody asked for it. */
export function stepAwayDominoTurn(
  state: DominoesState,
  nameOf: (seat: Seat) => string,
  now: number = Date.now(),
  random: Random = Math.random,
): DominoesState {
  if (state.phase === 'finished') return state;
  if (state.phase === 'round_end') return applyDominoNextRound(state, liveSeats(state)[0], now, random).state;

  const seat = state.turnSeat;
  if (state.autoPlaySeats.includes(seat)) return botAction(state, now);
  const away = { ...state, autoPlaySeats: [...state.autoPlaySeats, seat] };
  const played = botAction(away, now);
  const newest = played.events.at(-1);
  if (played === away || !newest) return played;
  const named = { ...newest, text: `${nameOf(seat)} (Auto): ${newest.text}` };
  return { ...played, events: [...played.events.slice(0, -1), named] };
}
