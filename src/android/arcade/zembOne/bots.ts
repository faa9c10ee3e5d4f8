/*
 * Plays turns for seats without a person, through the same rule functions that make up a normal
 * move. A turn picks the playable card with the highest priority, or draws when there is none.
 * States are passed along from step to step, and the loop compares them by identity to notice that
 * nothing more happens.
 */
import { areTeammates, botName, type NameOf, type Seat } from '@/android/arcade/seats';
import { ZEMB_ONE_COLORS, type ZembOneCard, type ZembOneColor } from '@/android/arcade/zembOne/cards';
import {
  applyZembOneCallOne,
  applyZembOneDraw,
  applyZembOnePlayCard,
  getPlayableCardIds,
} from '@/android/arcade/zembOne/rules';
import { seatAfter, type ZembOneState } from '@/android/arcade/zembOne/state';
import type { Random } from '@/core/random';

/** The colour held most; the earlier colour of equals, and red without any. */
export function chooseDominantColor(hand: ZembOneCard[]): ZembOneColor {
  const count = (color: ZembOneColor) => hand.filter((card) => card.color === color).length;
  return ZEMB_ONE_COLORS.reduce((best, color) => (count(color) > count(best) ? color : best));
}

/**
 * Number cards are not listed and get 40 plus their value, so a 7 scores 47: below the action
 * cards, above the wilds, which are saved for last.
 */
const PRIORITIES: Record<string, number> = { draw2: 90, skip: 80, reverse: 80, wild: 20, wild4: 10 };

/** The next seat is an opponent about to go out. */
function nextSeatThreatens(state: ZembOneState, seat: Seat): boolean {
  const next = seatAfter(state, seat, 1);
  const cards = state.hands[next].length;
  // With few seats the next one may be the bot itself, which is no threat.
  return next !== seat && !areTeammates(state, seat, next) && (cards === 1 || cards === 2);
}

function choosePlay(state: ZembOneState, seat: Seat): ZembOneCard | null {
  const playable = getPlayableCardIds(state, seat);
  // The reduce below has no starting value and would throw on an empty list.
  if (playable.length === 0) return null;
  const threatened = nextSeatThreatens(state, seat);
  // A wild4 rises from 10 to 100 when the next opponent is nearly out, ahead of even a draw2.
  // Equal cards keep the order of the hand.
  const priority = ({ value }: ZembOneCard) =>
    value === 'wild4' && threatened ? 100 : (PRIORITIES[value] ?? 40 + Number(value));
  return state.hands[seat]
    .filter((card) => playable.includes(card.id))
    .reduce((best, card) => (priority(card) > priority(best) ? card : best));
}

/** One whole turn of a bot: it plays, or draws and plays what it drew if it can. */
export function executeOneAutoZembOneTurn(
  state: ZembOneState,
  seat: Seat,
  actorName: string,
  now: number = Date.now(),
  rng?: Random,
): ZembOneState {
  // The colour is counted in the state being played from, so after a draw the new card counts too.
  const play = (from: ZembOneState, cardId: string) =>
    applyZembOnePlayCard(from, seat, cardId, chooseDominantColor(from.hands[seat]), actorName, now).state;

  const card = choosePlay(state, seat);
  if (card) {
    // The call must come before the play that leaves one card.
    const ready = state.hands[seat].length === 2 ? applyZembOneCallOne(state, seat, actorName) : state;
    return play(ready, card.id);
  }
  const drawn = applyZembOneDraw(state, seat, actorName, now, rng).state;
  return drawn.turnSeat === seat && drawn.drawnCardId ? play(drawn, drawn.drawnCardId) : drawn;
}

/** Plays the bot seats until a person is to act. */
export function stepZembOneBotsIfNeeded(
  state: ZembOneState,
  botSeats: ReadonlySet<Seat>,
  nameOf: NameOf = botName,
  maxSteps = 40,
  now: number = Date.now(),
  rng?: Random,
): ZembOneState {
  let current = state;
  for (let steps = 0; steps < maxSteps && current.phase === 'play'; steps += 1) {
    const seat = current.turnSeat;
    if (!botSeats.has(seat) || current.forfeitedSeats.includes(seat)) break;
    const next = executeOneAutoZembOneTurn(current, seat, nameOf(seat), now, rng);
    // The same object back means the turn changed nothing, and repeating it would not help.
    if (next === current) break;
    current = next;
  }
  return current;
}
