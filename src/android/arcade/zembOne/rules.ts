/*
 * Deals a match and carries out each move as a step from one state to the next, without changing
 * the state it was given. A refused move returns that same state object with an error. The seat on
 * turn plays a card or draws; a drawn card that fits keeps the turn until it is played or passed.
 * A +2 or +4 makes nobody draw at once: it builds a stack that the next seat raises with the same
 * kind or takes whole. Moves that hand on the turn also restart its clock.
 */
import {
  liveSeats,
  type Seat,
  type StepResult,
  seatsForPlayerCount,
  TURN_TIMEOUT_MS,
  teamCalled,
  teamIndexOf,
  withoutSeat,
} from '@/android/arcade/seats';
import {
  buildShuffledDeck,
  cardCalled,
  isZembOneCardPlayable,
  ZEMB_ONE_COLORS,
  type ZembOneCard,
  type ZembOneDrawKind,
} from '@/android/arcade/zembOne/cards';
import { logged, seatAfter, turnTo, type ZembOneState } from '@/android/arcade/zembOne/state';
import { type Random, shuffled } from '@/core/random';
import type { Pair } from '@/design/sentence';

const HAND_SIZE = 7;
/**
 * Values not listed here add nothing to the stack.
 */
const DRAW_COUNTS: Record<string, number> = { draw2: 2, wild4: 4 };

export interface ZembOneOptions {
  teamMode?: boolean;
  /**
   * Ignored in team mode, which seats 0 to 3. If empty or absent, the seats follow from the player
   * count.
   */
  activeSeats?: Seat[];
  /** Without it the match starts without a clock. */
  nowMs?: number;
  rng?: Random;
}

export function createInitialZembOneState(playerCount: number, options: ZembOneOptions = {}): ZembOneState {
  const teamMode = Boolean(options.teamMode);
  // Doubles must go, as a seat dealt twice would lose its first seven cards to the second hand.
  // The first seat after sorting starts: [2, 0, 2] becomes [0, 2] and seat 0 begins.
  const given = [...new Set(options.activeSeats ?? [])].sort((a, b) => a - b);
  const activeSeats = teamMode ? [0, 1, 2, 3] : given.length > 0 ? given : seatsForPlayerCount(playerCount);

  const deck = buildShuffledDeck(options.rng);
  const hands: ZembOneState['hands'] = {};
  for (const seat of activeSeats) hands[seat] = deck.splice(0, HAND_SIZE);
  // Wild cards are passed over and stay in the deck, because the first top card has to supply the
  // active colour.
  const [top] = deck.splice(
    deck.findIndex((card) => card.color !== 'wild'),
    1,
  );

  // An action card on top has no effect at the start: even a +2 leaves nothing owed and the first
  // seat on turn.
  const start: ZembOneState = {
    activeSeats,
    teamMode,
    phase: 'play',
    hands,
    drawPile: deck,
    discardPile: [top],
    activeColor: top.color as ZembOneState['activeColor'],
    direction: 1,
    turnSeat: activeSeats[0],
    drawnCardId: null,
    pendingDrawCount: 0,
    pendingDrawKind: null,
    calledOneSeats: [],
    winnerSeat: null,
    winnerTeam: null,
    turnCount: 0,
    events: [],
    turnDeadlineAt: options.nowMs === undefined ? null : options.nowMs + TURN_TIMEOUT_MS,
    autoPlaySeats: [],
    forfeitedSeats: [],
  };
  return logged(start, ['Match started — 7 cards dealt', 'بدت المباراة، ولكل لاعب ٧ ورقات'], activeSeats[0]);
}

const topOf = (pile: ZembOneCard[]): ZembOneCard | null => pile.at(-1) ?? null;

export function getPlayableCardIds(state: ZembOneState, seat: Seat): string[] {
  if (state.phase !== 'play' || seat !== state.turnSeat) return [];
  const top = topOf(state.discardPile);
  return (state.hands[seat] ?? [])
    .filter((card) => {
      // While a stack stands, only its own kind counts: a +2 answers a +2 in whatever colour, and
      // a wild +4 is no help.
      if (state.pendingDrawCount > 0) return card.value === state.pendingDrawKind;
      // After a draw the rest of the hand is locked.
      if (state.drawnCardId && card.id !== state.drawnCardId) return false;
      return isZembOneCardPlayable(card, top, state.activeColor);
    })
    .map((card) => card.id);
}

/** Why the seat may not act at all. */
function notToAct(state: ZembOneState, seat: Seat): string | null {
  if (state.phase !== 'play') return 'Match is finished.';
  return seat === state.turnSeat ? null : 'It is not your turn.';
}

/**
 * The order of the checks picks the most telling message. The last one asks `getPlayableCardIds`,
 * so the cards offered to a player and the cards accepted are the same.
 */
function notPlayable(state: ZembOneState, seat: Seat, cardId: string): string | null {
  if (!state.hands[seat].some((card) => card.id === cardId)) return 'Card not in hand.';
  if (state.drawnCardId && cardId !== state.drawnCardId) return 'Play your drawn card or pass.';
  if (getPlayableCardIds(state, seat).includes(cardId)) return null;
  return 'That card cannot be played on the current pile.';
}

/** `chosenColor` is the colour named for a wild card. */
export function applyZembOnePlayCard(
  state: ZembOneState,
  seat: Seat,
  cardId: string,
  chosenColor: string | null | undefined,
  actorName: string,
  now: number = Date.now(),
): StepResult<ZembOneState> {
  // `notPlayable` reads the seat's hand, so it runs only once the seat is known to be on turn.
  const error = notToAct(state, seat) ?? notPlayable(state, seat, cardId);
  if (error) return { state, error };

  const card = state.hands[seat].find((held) => held.id === cardId)!;
  const hand = state.hands[seat].filter((held) => held !== card);
  // A name other than the four colours gives red. For a coloured card the chosen colour is
  // ignored.
  const activeColor =
    card.color === 'wild' ? (ZEMB_ONE_COLORS.find((color) => color === chosenColor) ?? 'red') : card.color;

  // A call of ONE survives only if this play leaves one card. The stack is set to zero here and,
  // for a draw card, added up again below.
  let next = logged(
    {
      ...state,
      hands: { ...state.hands, [seat]: hand },
      discardPile: [...state.discardPile, card],
      activeColor,
      calledOneSeats: hand.length === 1 ? state.calledOneSeats : withoutSeat(state.calledOneSeats, seat),
      pendingDrawCount: 0,
      pendingDrawKind: null,
      drawnCardId: null,
      turnCount: state.turnCount + 1,
    },
    ['{name} played {card}', '{name}: {card}', { name: actorName, card: cardCalled(card, activeColor) }],
    seat,
  );

  const added = DRAW_COUNTS[card.value] ?? 0;
  if (added > 0) {
    // Adds to the old `state`, since `next` has already lost its count: 2 owed and another +2 make
    // 4.
    const pendingDrawCount = state.pendingDrawCount + added;
    next = { ...next, pendingDrawCount, pendingDrawKind: card.value as ZembOneDrawKind };
    const values = { name: actorName, count: `+${pendingDrawCount}` };
    next = logged(next, ['{name} stacked {count}!', '{name}: صارت {count}!', values], seat);
  }
  // Comes before the turn moves, so a last card ends the match whatever its effect would have
  // been.
  if (hand.length === 0) return { state: win(next, seat, actorName) };

  // With two seats left, two steps lead back to the same seat, which plays again.
  if (card.value === 'skip') return { state: turnTo(next, seatAfter(next, seat, 2), now) };
  // Between two seats both directions lead to the other one, so turning round would change
  // nothing. The card acts as a skip instead.
  if (card.value === 'reverse' && liveSeats(state).length <= 2) {
    next = logged(next, ['Reverse! Turn skips back', 'انعكس! الدور رجع'], seat);
    return { state: turnTo(next, seatAfter(next, seat, 2), now) };
  }
  // `seatAfter` reads the direction from the state, so this has to come before the last step.
  if (card.value === 'reverse') next = { ...next, direction: next.direction === 1 ? -1 : 1 };
  return { state: turnTo(next, seatAfter(next, seat, 1), now) };
}

function win(state: ZembOneState, seat: Seat, actorName: string): ZembOneState {
  const winnerTeam = state.teamMode ? teamIndexOf(seat) : null;
  const line: Pair =
    winnerTeam === null
      ? ['{name} WON ZEMB ONE!', 'الفوز لـ {name}!', { name: actorName }]
      : [
          '{name} cleared hand — {team} WINS!',
          '{name}: خلص الورق. الفايز {team}!',
          { name: actorName, team: teamCalled(winnerTeam) },
        ];
  const won: ZembOneState = {
    ...state,
    phase: 'finished',
    winnerSeat: seat,
    winnerTeam,
    pendingDrawCount: 0,
    pendingDrawKind: null,
    turnDeadlineAt: null,
  };
  return logged(won, line, seat);
}

/** Takes up to `count` cards; the discards under the top card are shuffled in when the pile runs out. */
export function drawCardsFromDeck(
  drawPile: ZembOneCard[],
  discardPile: ZembOneCard[],
  count: number,
  rng?: Random,
): { drawn: ZembOneCard[]; drawPile: ZembOneCard[]; discardPile: ZembOneCard[] } {
  const drawn: ZembOneCard[] = [];
  // A copy, because `pop` below would otherwise empty the caller's pile.
  let pile = [...drawPile];
  let discards = discardPile;
  while (drawn.length < count) {
    if (pile.length === 0) {
      // The top discard stays on the table, so fewer cards than asked for may come back, even
      // none.
      if (discards.length <= 1) break;
      pile = shuffled(discards.slice(0, -1), rng);
      discards = discards.slice(-1);
    }
    drawn.push(pile.pop()!);
  }
  return { drawn, drawPile: pile, discardPile: discards };
}

export function applyZembOneDraw(
  state: ZembOneState,
  seat: Seat,
  actorName: string,
  now: number = Date.now(),
  rng?: Random,
): StepResult<ZembOneState> {
  const error = notToAct(state, seat);
  if (error) return { state, error };
  if (state.drawnCardId) return { state, error: 'Already drew this turn — play it or pass.' };

  // Zero owed means an ordinary draw of one card.
  const owed = state.pendingDrawCount;
  const { drawn, ...piles } = drawCardsFromDeck(state.drawPile, state.discardPile, owed || 1, rng);
  // A penalty always cancels the call of ONE, even if no card was left to take. An ordinary draw
  // cancels it only when a card came.
  const next: ZembOneState = {
    ...state,
    ...piles,
    hands: { ...state.hands, [seat]: [...state.hands[seat], ...drawn] },
    pendingDrawCount: 0,
    pendingDrawKind: null,
    calledOneSeats:
      drawn.length > 0 || owed > 0 ? withoutSeat(state.calledOneSeats, seat) : state.calledOneSeats,
    turnCount: state.turnCount + 1,
  };
  const endTurn = (line: Pair) => ({
    state: logged(turnTo(next, seatAfter(next, seat, 1), now), line, seat),
  });
  const name = actorName;

  // A penalty ends the turn even if a card taken could be played. The log gives the cards really
  // taken, and what the piles could not supply is forgiven.
  if (owed > 0) {
    const count = `+${drawn.length}`;
    return endTurn(['{name} drew {count} penalty cards', '{name}: سحب {count}', { name, count }]);
  }
  const [card] = drawn;
  if (!card) return endTurn(['{name} passed (deck empty)', '{name}: باس (خلص السحب)', { name }]);
  if (!isZembOneCardPlayable(card, topOf(next.discardPile), next.activeColor)) {
    return endTurn(['{name} drew 1 card', '{name}: سحب ورقة', { name }]);
  }
  // The seat stays on turn with a fresh clock. Playing the card later raises `turnCount` again,
  // while passing does not.
  const kept = turnTo({ ...next, drawnCardId: card.id }, seat, now);
  return { state: logged(kept, ['{name} drew a playable card', '{name}: سحب ورقة تنلعب', { name }], seat) };
}

export function applyZembOnePass(
  state: ZembOneState,
  seat: Seat,
  actorName: string,
  now: number = Date.now(),
): StepResult<ZembOneState> {
  const error = notToAct(state, seat);
  if (error) return { state, error };
  // Without this a seat could skip its draw, or escape a stack that it owes.
  if (!state.drawnCardId) return { state, error: 'Draw a card before passing.' };
  const passed = turnTo({ ...state, drawnCardId: null }, seatAfter(state, seat, 1), now);
  return { state: logged(passed, ['{name} kept card & passed', '{name}: باس', { name: actorName }], seat) };
}

/** Open to every seat at any time; ignored while the seat holds more than two cards. */
export function applyZembOneCallOne(state: ZembOneState, seat: Seat, actorName: string): ZembOneState {
  const hand = state.hands[seat];
  if (!hand || hand.length > 2) return state;
  // A second call is logged again, but the seat is listed once.
  const calledOneSeats = [...new Set([...state.calledOneSeats, seat])];
  return logged(
    { ...state, calledOneSeats },
    ['{name} called ONE!', '{name}: وان!', { name: actorName }],
    seat,
  );
}
