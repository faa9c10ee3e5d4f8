import { botName, DEALS_ITSELF, type NameOf, type Seat, withSeat } from '@/android/arcade/seats';
import { applyWhistBid } from '@/android/arcade/whist/bidding';
import { chooseWhistBid } from '@/android/arcade/whist/botBidding';
import { chooseWhistCard } from '@/android/arcade/whist/botPlay';
import { applyWhistNextHand, applyWhistPlayCard } from '@/android/arcade/whist/play';
import type { WhistState } from '@/android/arcade/whist/state';
import type { Random } from '@/core/random';

/** Bids or plays for the seat on turn; the same state when it has nothing to do. */
function playTurn(state: WhistState, actorName: string, now: number): WhistState {
  const seat = state.turnSeat;
  if (state.phase === 'bid') {
    const bid = applyWhistBid(state, seat, chooseWhistBid(state, seat), actorName, now);
    return bid.error ? applyWhistBid(state, seat, 'pass', actorName, now).state : bid.state;
  }
  const cardId = chooseWhistCard(state, seat);
  return cardId ? applyWhistPlayCard(state, seat, cardId, actorName, now).state : state;
}

/** Plays the bot seats until a person is to act; deals on only when nobody is left to ask for it. */
export function stepWhistBotsIfNeeded(
  state: WhistState,
  botSeats: ReadonlySet<Seat>,
  nameOf: NameOf = botName,
  maxSteps = 60,
  now: number = Date.now(),
  rng?: Random,
): WhistState {
  let current = state;
  for (let steps = 0; steps < maxSteps; steps += 1) {
    const { phase, activeSeats, autoPlaySeats, forfeitedSeats, turnSeat, dealer } = current;
    let next: WhistState;
    if (
      phase === 'hand_over' &&
      activeSeats.every(
        (seat) => botSeats.has(seat) || autoPlaySeats.includes(seat) || forfeitedSeats.includes(seat),
      )
    ) {
      next = applyWhistNextHand(current, dealer, DEALS_ITSELF, now, rng).state;
    } else if ((phase === 'bid' || phase === 'play') && botSeats.has(turnSeat)) {
      next = playTurn(current, nameOf(turnSeat), now);
    } else {
      break;
    }
    if (next === current) break;
    current = next;
  }
  return current;
}

/** Acts for the seat whose deadline has passed, then lets the bots that follow move. */
export function stepAwayWhistTurn(
  state: WhistState,
  botSeats: ReadonlySet<Seat>,
  name: string,
  nameOf?: NameOf,
  now: number = Date.now(),
  rng?: Random,
): WhistState {
  if (state.phase !== 'bid' && state.phase !== 'play') return state;
  const { turnSeat, autoPlaySeats } = state;
  const away = withSeat(autoPlaySeats, turnSeat);
  const played = playTurn({ ...state, autoPlaySeats: away }, `${name} (Auto)`, now);
  return stepWhistBotsIfNeeded(played, botSeats, nameOf, 60, now, rng);
}
