/*
 * Checks the Baloot rules from the deal and the bidding through play and projects to the end of a
 * match. Cards are written as short strings, and decks are given in a fixed order so that every
 * hand dealt is known beforehand. Match states come from the real bidding and play functions, with
 * fields overwritten where a test needs a rare position. The pure rules for tricks, projects and
 * scoring are tested from tables of cases.
 */
import { expect, test } from 'vitest';
import { applyBalootBid, applyBalootDouble } from '@/android/arcade/baloot/bidding';
import {
  type BalootCard,
  type BalootMode,
  type BalootRank,
  type BalootSuit,
  buildBalootDeck,
  makeBalootCard,
} from '@/android/arcade/baloot/cards';
import { createInitialBalootState } from '@/android/arcade/baloot/deal';
import { applyBalootPlayCard } from '@/android/arcade/baloot/play';
import {
  applyBalootDeclareProjects,
  compareProjects,
  detectBalootProjects,
} from '@/android/arcade/baloot/projects';
import { scoreBalootHand, splitBalootTrickPoints } from '@/android/arcade/baloot/scoring';
import type { BalootState } from '@/android/arcade/baloot/state';
import {
  balootTrickWinner,
  getBalootPlayReason,
  getLegalBalootCardIds,
} from '@/android/arcade/baloot/tricks';
import { redactBalootStateForViewer } from '@/android/arcade/baloot/view';

/** "10H JS" as cards. */
const cards = (ids: string): BalootCard[] =>
  ids
    .split(' ')
    .filter(Boolean)
    .map((id) => makeBalootCard(id.slice(0, -1) as BalootRank, id.slice(-1) as BalootSuit));

/** A deck that opens with these cards and goes on with the rest. */
function deckOf(ids: string): BalootCard[] {
  // The named cards come off the rest of the deck, so no card is in it twice.
  const first = cards(ids);
  return [...first, ...buildBalootDeck().filter((card) => !first.some(({ id }) => id === card.id))];
}

/**
 * A card's position is its seat: the first card is led by seat 0, the second is seat 1's, and so
 * on.
 */
const plays = (ids: string) => cards(ids).map((card, seat) => ({ seat, card }));

const texts = (state: BalootState) => state.events.map((event) => event.text);

/**
 * Unless a deck is passed in, it is the unshuffled one: spades, hearts, diamonds, clubs, each from
 * 7 to Ace. The clock stands at 0.
 */
const newMatch = (deck = buildBalootDeck()) => createInitialBalootState([], 0, { deck });

/** Makes the calls in turn order; "hokum H" names a suit. Every one of them must be accepted. */
function call(state: BalootState, ...calls: string[]): BalootState {
  return calls.reduce((current, text) => {
    const [bid, suit] = text.split(' ');
    // The caller is whoever has the turn, so a list of calls needs no seats; the phase picks
    // between bidding and doubling.
    const seat = current.turnSeat;
    const answer =
      current.phase === 'double'
        ? applyBalootDouble(current, seat, bid, `P${seat}`, 0)
        : applyBalootBid(current, seat, bid, suit, `P${seat}`, 0);
    expect(answer.error).toBeUndefined();
    return answer.state;
  }, state);
}

test('five cards each from the dealer’s left, one on the floor, the buyer takes it', () => {
  const start = newMatch();
  // Each seat gets its five as one block, which puts the first five spades in seat 0 and makes the
  // 21st card, JD, the floor card.
  expect(start.hands[0].map((card) => card.id)).toEqual(['7S', '8S', '9S', '10S', 'JS']);
  expect(start.floorCard?.id).toBe('JD');
  const bought = call(start, 'pass', 'sun');
  // The buyer gets the floor card and two more, the others three each. Seat 0 draws QD KD AD
  // first, so seat 1 goes on with 7C 8C.
  expect(bought.hands[1].map((card) => card.id).slice(5)).toEqual(['JD', '7C', '8C']);
  // Seat 0 leads although seat 1 bought, and Sun goes to play with no doubling phase.
  expect(bought).toMatchObject({ phase: 'play', turnSeat: 0, buyerSeat: 1, kitty: [], multiplier: 1 });
});

test('bidding: a waiting Hokum can only be overridden by Sun', () => {
  const waiting = call(newMatch(), 'hokum');
  expect(applyBalootBid(waiting, 1, 'hokum', 'D', 'x').error).toBe('Only Sun can override a Hokum bid.');
  expect(call(waiting, 'pass', 'sun')).toMatchObject({ phase: 'play', mode: 'sun', buyerSeat: 2 });

  // Three passes after the bid settle it, and the first defender, seat 1, is asked about doubling.
  const bought = call(waiting, 'pass', 'pass', 'pass');
  expect(bought).toMatchObject({ phase: 'double', mode: 'hokum', trumpSuit: 'D', buyerSeat: 0, turnSeat: 1 });
  // The match has no players, so a buyer who is not the one calling appears as "Seat 1", counted
  // from one. When seat 3 buys with its own call, the name passed in is used.
  expect(texts(bought).slice(-2)).toEqual(['P3 passed', 'Seat 1 bought HOKUM ♦']);
  expect(texts(call(newMatch(), 'pass', 'pass', 'pass', 'hokum')).slice(-2)).toEqual([
    'P3 bid HOKUM ♦',
    'P3 bought HOKUM ♦',
  ]);
});

test('round 2 names another suit; eight passes deal afresh with the next dealer', () => {
  const second = call(newMatch(), 'pass', 'pass', 'pass', 'pass');
  expect(second.phase).toBe('bid_r2');
  expect(applyBalootBid(second, 0, 'hokum', 'D', 'x').error).toBe('That suit was passed in Round 1.');
  expect(applyBalootBid(second, 0, 'hokum', null, 'x').error).toBe('Pick a trump suit.');
  expect(call(second, 'hokum H').trumpSuit).toBe('H');

  // The deal moves from seat 3 to seat 0 and seat 1 opens. The eight passes stay in `turnCount`,
  // but the hand number does not move.
  const fresh = call(second, 'pass', 'pass', 'pass', 'pass');
  expect(fresh).toMatchObject({
    phase: 'bid_r1',
    dealer: 0,
    turnSeat: 1,
    handNumber: 1,
    bids: [],
    turnCount: 8,
  });
  expect(texts(fresh).at(-1)).toBe('Everyone passed — fresh deal');
});

test('doubling: the defenders are asked one after the other, one double is final', () => {
  // Seat 2 buys, so the defenders are seats 3 and 1, asked in that order.
  const asked = call(newMatch(), 'pass', 'pass', 'hokum', 'pass');
  expect(asked.turnSeat).toBe(3);
  expect(call(asked, 'double')).toMatchObject({ phase: 'play', multiplier: 2, turnSeat: 0 });
  const second = call(asked, 'pass');
  expect(second.turnSeat).toBe(1);
  expect(call(second, 'pass')).toMatchObject({ phase: 'play', multiplier: 1, doublePassSeats: [3, 1] });
  // The turn is forced onto seat 0, the buyer's partner, so that the refusal comes from its team
  // and not from the turn.
  expect(applyBalootDouble({ ...asked, turnSeat: 0 }, 0, 'double', 'x').error).toBe(
    'Only the defenders can double.',
  );
});

// The last column is the winning position from 0. In trump the Jack beats 9 and Ace, and a 7 of
// trump beats a plain Ace. In Sun the 10 beats the King, and an Ace of another suit takes nothing.
test.each([
  ['hokum', '9H JH AH', 1],
  ['hokum', 'AS 7H KS', 1],
  ['hokum', '8S KC 9S', 2],
  ['sun', 'KH 10H AH', 2],
  ['sun', '10H KH AS', 0],
] as const)('%s with hearts: of %s the trick goes to play %i', (mode, trick, winner) => {
  expect(balootTrickWinner(plays(trick), mode, mode === 'sun' ? null : 'H')?.seat).toBe(winner);
});

// Columns are the rule, mode, cards on the table, hand, and cards allowed. The player sits after
// the last card, so with two cards down the first is the partner's. After KH 7H the 8H is too low
// and 9H or JH must go; after 7S 10H the AH beats the 10 but KH does not.
test.each([
  ['follow suit', 'hokum', 'AS', '7S KH', '7S'],
  ['over-trump a led trump, even the partner’s', 'hokum', 'KH 7H', '8H 9H JH 7S', '9H JH'],
  ['no stronger trump: any trump', 'hokum', 'JH', '8H 9H 7S', '8H 9H'],
  ['void: cut', 'hokum', 'AS', '7H 8H KC', '7H 8H'],
  ['void, partner winning: anything', 'hokum', 'AS 7S', '7H KC', '7H KC'],
  ['void, cut already: over-trump', 'hokum', '7S 10H', 'KH AH KC', 'AH'],
  ['void, trumps too weak: anything', 'hokum', '7S 10H', 'KH KC', 'KH KC'],
  ['void in Sun: anything', 'sun', 'AS', '7H KC', '7H KC'],
] as const)('may play: %s', (_, mode, trick, hand, legal) => {
  const currentTrick = plays(trick);
  const seat = currentTrick.length;
  const table = {
    phase: 'play' as const,
    turnSeat: seat,
    hands: { [seat]: cards(hand) },
    currentTrick,
    mode: mode as BalootMode,
    trumpSuit: mode === 'sun' ? null : ('H' as const),
  };
  // Legal cards come back in hand order, so the expected strings keep that order as well.
  expect(getLegalBalootCardIds(table, seat).join(' ')).toBe(legal);
});

test('refusals name the rule', () => {
  const table = { phase: 'play' as const, turnSeat: 1, mode: 'hokum' as const, trumpSuit: 'H' as const };
  // Each hand holds the refused card and another that creates the duty: 7S to follow, KH to cut,
  // 9H to beat the King.
  const reason = (trick: string, hand: string, id: string) =>
    getBalootPlayReason({ ...table, currentTrick: plays(trick), hands: { 1: cards(hand) } }, 1, id);
  expect(reason('AS', '7S KH', 'KH')).toBe('Follow suit');
  expect(reason('AS', '7C KH', '7C')).toBe('Must cut with trump');
  expect(reason('KH', '7H 9H', '7H')).toBe('Must over-trump');
});

// Expected text is type, points and highest rank index, with runs before fours and BALOOT last.
// Four 9s give nothing, nor does a King and Ace run of two; six in a row is still one 100.
test.each([
  ['7S 8S 9S 10S JS', 'sun', 'hundred:20:4'],
  ['9S 10S JS QS KS AS', 'sun', 'hundred:20:7'],
  ['JS JH JD JC QH KH', 'hokum', 'sira:2:6 hundred:10:4 baloot:2:6'],
  ['AS AH AD AC', 'sun', 'four_hundred:40:7'],
  ['AS AH AD AC', 'hokum', 'hundred:10:7'],
  ['9S 9H 9D 9C KS AS 7S', 'sun', ''],
  ['QS KS AS 7H 8H 9H 10H', 'sun', 'sira:4:7 fifty:10:3'],
] as const)('projects in %s (%s)', (hand, mode, expected) => {
  const found = detectBalootProjects(cards(hand), mode, mode === 'sun' ? null : 'H');
  expect(found.map((p) => `${p.type}:${p.points}:${p.highIndex}`).join(' ')).toBe(expected);
});

test('equal projects: the higher one, then the holder nearer the dealer’s left', () => {
  const [queens] = detectBalootProjects(cards('QS QH QD QC'), 'sun', null, 0);
  const [toKing] = detectBalootProjects(cards('9S 10S JS QS KS'), 'sun', null, 1);
  // Both are worth 100 raw. The run ends in a King, index 6, against 5 for the Queens, and wins
  // although seat 0 sits nearer the left of dealer 3.
  expect(compareProjects(toKing, queens, 3)).toBeGreaterThan(0);
  const [spades] = detectBalootProjects(cards('8S 9S 10S'), 'sun', null, 2);
  const [hearts] = detectBalootProjects(cards('8H 9H 10H'), 'sun', null, 3);
  // Same value and same top rank, so the seat decides: seat 2 comes first after dealer 1 but last
  // after dealer 2.
  expect(compareProjects(spades, hearts, 1)).toBeGreaterThan(0);
  expect(compareProjects(spades, hearts, 2)).toBeLessThan(0);
});

test('projects in play: silence declares, the winners’ cards are shown after the first trick', () => {
  // Five cards each, the floor card and the kitty: a 50, a 100, and a SIRA for seats 2 and 3.
  const deck = deckOf(
    '7S 8S 9S 10S KH  7D 8D 9D 10D JD  7C 8C 9C JC QC  7H 8H 9H AC AS  AD  KD KC  JH QD 10H  KS QH QS  JS 10C AH',
  );
  const start = call(newMatch(deck), 'sun');
  // This answer is thrown away and the next line starts from `start` again, where seat 1 declines.
  // Its 100 would have beaten the 50, so team A wins through that silence.
  expect(applyBalootDeclareProjects(start, 1, true, 'P1').state.events.at(-1)?.text).toBe('P1 declared 100');
  let state = applyBalootDeclareProjects(start, 1, false, 'P1').state;

  const playOn = () => {
    const seat = state.turnSeat;
    state = applyBalootPlayCard(state, seat, getLegalBalootCardIds(state, seat)[0], `P${seat}`).state;
  };
  playOn();
  playOn();
  playOn();
  // After three cards the kinds are public but the cards are not. Seat 1 is missing because it
  // declined.
  expect(redactBalootStateForViewer(state, null)).toMatchObject({
    declaredProjects: [
      { seat: 0, type: 'fifty' },
      { seat: 2, type: 'sira' },
    ],
    revealedProjects: [],
  });
  playOn();
  expect(texts(state)).toContain('P0: 50!');
  expect(texts(state).at(-1)).toBe('TEAM A projects count: 50 + SIRA');
  // Seat 1, an opponent, now sees the 50 from 7S and the partner's SIRA from 7C. Seat 3's SIRA
  // lost with its team and stays out.
  expect(redactBalootStateForViewer(state, 1).revealedProjects.map((p) => p.cardIds[0])).toEqual([
    '7S',
    '7C',
  ]);
  expect(applyBalootDeclareProjects(state, 1, true, 'x').error).toBe(
    'Projects are declared on the first trick.',
  );
});

// The larger side is rounded and the other gets the remainder. In Hokum 85 gives 8 and 86 gives 9;
// in Sun 68 * 2 / 10 = 13.6 gives 14, leaving 12.
test.each([
  ['hokum', [85, 77], [8, 8]],
  ['hokum', [76, 86], [7, 9]],
  ['sun', [65, 65], [13, 13]],
  ['sun', [68, 62], [14, 12]],
] as const)('trick points: %s %j give %j', (mode, raw, points) => {
  expect(splitBalootTrickPoints([...raw], mode)).toEqual(points);
});

/**
 * Worth 50 raw and 5 game points to team 0, the buyers in the table below.
 */
const fifty = detectBalootProjects(cards('7S 8S 9S 10S'), 'hokum', 'H', 0);

// Each case overrides the base hand, a Hokum won 86 to 76. The 50 saves the buyers because 80 + 50
// beats 82, giving 8 + 5 and 8. Doubled and won is (16 + 5) * 2 = 42, and level at 81 is 8 * 2 for
// both.
test.each([
  ['a normal hand', {}, [9, 7]],
  ['with a project', { projects: fifty }, [14, 7]],
  ['Khasara', { trickRaw: [80, 82] }, [0, 16]],
  [
    'Khasara, doubled, the buyers holding Baloot',
    { trickRaw: [80, 82], multiplier: 2, balootTeam: 0 },
    [2, 32],
  ],
  ['saved from Khasara by a project', { trickRaw: [80, 82], projects: fifty }, [13, 8]],
  ['doubled and won', { multiplier: 2, projects: fifty }, [42, 0]],
  ['doubled and level', { trickRaw: [81, 81], multiplier: 2 }, [16, 16]],
  ['Kaboot by the defenders', { trickRaw: [0, 162], tricksWon: [0, 8], balootTeam: 0 }, [2, 25]],
  ['Kaboot in Sun, doubled', { mode: 'sun', trickRaw: [130, 0], tricksWon: [8, 0], multiplier: 2 }, [88, 0]],
] as [string, object, number[]][])('scores %s', (_, input, awarded) => {
  const hand = {
    handNumber: 1,
    mode: 'hokum' as const,
    trumpSuit: 'H' as const,
    buyerSeat: 0,
    multiplier: 1,
    trickRaw: [86, 76] as [number, number],
    tricksWon: [5, 3] as [number, number],
    projects: [],
    projectWinnerTeam: null,
    balootTeam: null,
  };
  expect(scoreBalootHand({ ...hand, ...input }).awarded).toEqual(awarded);
});

test('King and Queen of trump are announced with the second of them, and hidden until then', () => {
  const deck = deckOf('KD QD 7D 8D 9S 7S 8S 10S JS QS 7H 8H 9H JH QH 7C 8C 9C JC QC 9D');
  // Seat 0 bids, three passes settle the purchase, and the last two are the defenders declining to
  // double.
  let state = call(newMatch(deck), 'hokum', 'pass', 'pass', 'pass', 'pass', 'pass');
  expect(state.balootSeat).toBe(0);
  state = applyBalootPlayCard(state, 0, 'KD', 'P0').state;
  expect(redactBalootStateForViewer(state, 1).balootSeat).toBeNull();
  // Turn and trick are reset so that seat 0 can play its second card without the other three
  // seats.
  state = applyBalootPlayCard({ ...state, turnSeat: 0, currentTrick: [] }, 0, 'QD', 'P0').state;
  expect(texts(state).at(-1)).toBe('P0: BALOOT! +2');
  expect(redactBalootStateForViewer(state, 1).balootSeat).toBe(0);
});

test.each([
  [[150, 100], 0, 'TEAM A reach 152 — match won!'],
  [[100, 150], 1, 'TEAM B reach 152 — match won!'],
] as const)('the last trick ends the match from %j', (scores, winner, text) => {
  // Everybody is down to one card; seat 0 takes the last trick of a Sun hand level until then.
  const start = call(newMatch(), 'sun');
  const last = cards('AS 7S 8S 9S');
  // Seven of these stand in the trick list for their number alone; the totals that count are set
  // below.
  const done = { plays: [], winnerSeat: 0, points: 0 };
  // The Ace adds 11 + 10 to 54, so the hand ends 75 to 55, or 15 to 11 points. The scores become
  // 165 to 111, or 115 to 161, where team B wins the match without winning the hand.
  let state: BalootState = {
    ...start,
    scores: [...scores],
    projectsResolved: true,
    projectDeclarations: { 0: false, 1: false, 2: false, 3: false },
    hands: { 0: [last[0]], 1: [last[1]], 2: [last[2]], 3: [last[3]] },
    tricks: Array(7).fill(done),
    tricksWon: [4, 3],
    trickRaw: [54, 55],
  };
  // The turn is read from the state afresh for every card, so it passes through seats 0 to 3 as
  // the cards do.
  for (const card of last) state = applyBalootPlayCard(state, state.turnSeat, card.id, 'P').state;
  expect(texts(state).slice(-2)).toEqual(['Hand 1: +15 / +11', text]);
  expect(state).toMatchObject({
    phase: 'finished',
    winnerSeat: winner,
    winnerTeam: winner,
    turnDeadlineAt: null,
  });
});
