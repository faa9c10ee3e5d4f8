/*
 * Checks the Klondike rules in three ways. Small tables, written as card text, pin down single
 * moves, points, stock turns, undo and hints. Whole seeded games are then played by following
 * hints, so that states nobody would write by hand are met too. Where such a game ends dead, an
 * exhaustive search over legal moves must agree that nothing more can be won from it.
 */
import { describe, expect, test } from 'vitest';
import { frozen } from '@/android/arcade/testing/matches';
import { seeded } from '@/core/random';
import {
  autoStep,
  bestTarget,
  type CardSource,
  type CardTarget,
  canAutoFinish,
  canMove,
  cardsAt,
  deadlocked,
  deal,
  drawStock,
  hint,
  move,
  type SolitaireCard,
  type SolitaireState,
  type SolitaireSuit,
  SUITS,
  undo,
} from './rules';

/** Cards such as "H12 S11"; a minus in front means face down. */
const cards = (text: string): SolitaireCard[] =>
  text
    .split(' ')
    .filter(Boolean)
    .map((name) => {
      // Empty names were dropped before this, so an empty text gives an empty pile and not a card
      // with rank 0.
      const up = !name.startsWith('-');
      // Taking a string apart yields single characters: "H12" gives H and the list 1, 2, which is
      // joined again to 12.
      const [suit, ...rank] = up ? name : name.slice(1);
      return { suit: suit as SolitaireSuit, rank: Number(rank.join('')), up };
    });

/**
 * The ace comes first and the highest card lies on top, as on a real foundation: H and 2 give "H1
 * H2", and rank 0 gives an empty pile.
 */
const upTo = (suit: SolitaireSuit, rank: number) =>
  cards(Array.from({ length: rank }, (_, i) => `${suit}${i + 1}`).join(' '));

/** A table with these columns; the foundations hold each suit up to a rank. */
function table(columns: string[], rest: Partial<SolitaireState> = {}, ranks = [0, 0, 0, 0]): SolitaireState {
  // The deal only lends its draw of one, its zero score and its empty past; its cards are all
  // replaced. The values in rest come last, so they win over everything set before them.
  return frozen({
    ...deal(1, seeded(1)),
    stock: [],
    waste: [],
    columns: Array.from({ length: 7 }, (_, i) => cards(columns[i] ?? '')),
    foundations: SUITS.map((suit, slot) => upTo(suit, ranks[slot])),
    ...rest,
  });
}

/**
 * The index counts from the bottom of the pile, so 0 takes the whole column along.
 */
const column = (at: number, index: number): CardSource => ({ from: 'column', column: at, index });
const onColumn = (at: number): CardTarget => ({ to: 'column', column: at });
const onSlot = (slot: number): CardTarget => ({ to: 'foundation', slot });
const WASTE: CardSource = { from: 'waste' };

test('a deal lays out the whole deck, and the seed decides it', () => {
  const state = deal(3, seeded(8));
  // Column n hides n cards beneath a single open one.
  expect(state.columns.map((pile) => pile.map(({ up }) => (up ? 'u' : 'd')).join(''))).toEqual(
    [0, 1, 2, 3, 4, 5, 6].map((hidden) => `${'d'.repeat(hidden)}u`),
  );
  // The columns take 1 + 2 + ... + 7 = 28 cards, which leaves 24 in the stock. Putting the names
  // into a set exposes any card dealt twice.
  const all = [...state.columns.flat(), ...state.stock].map(({ suit, rank }) => `${suit}${rank}`);
  expect([state.stock.length, new Set(all).size]).toEqual([24, 52]);
  expect(deal(3, seeded(8))).toEqual(state);
});

describe('moves', () => {
  test('each ace has its own slot, columns alternate colours, and only kings start a column', () => {
    const state = table(['H1', 'S13 H12', 'C11', '-S5 S12', 'D12']);
    // The slots follow S, H, C, D, so the ace of hearts fits slot 1 alone.
    expect([0, 1, 2, 3].map((slot) => canMove(state, column(0, 0), onSlot(slot)))).toEqual([
      false,
      true,
      false,
      false,
    ]);
    // A black jack goes on a red queen.
    expect(canMove(state, column(2, 0), onColumn(1))).toBe(true);
    // Two red queens fail on colour and on rank.
    expect(canMove(state, column(4, 0), onColumn(1))).toBe(false);
    // The five that starts this source is face down, which rules the move out before the target
    // matters.
    expect(canMove(state, column(3, 0), onColumn(5))).toBe(false);
    expect(canMove(state, column(2, 0), onColumn(5))).toBe(false);
    expect(canMove(state, column(1, 0), onColumn(5))).toBe(true);
    expect(cardsAt(state, column(1, 0))).toHaveLength(2);
  });

  test('a tap never moves a lone king run, but frees what lies under a king', () => {
    const state = table(['S13 H12', '-C5 H13', 'C12']);
    // The king run already starts at index 0, so another empty column would only move the gap. No
    // open card can take a king either.
    expect(bestTarget(state, column(0, 0))).toBeNull();
    // Here the king covers a hidden five, so the first empty column is worth taking.
    expect(bestTarget(state, column(1, 1))).toEqual(onColumn(3));
    // A filled column goes before an empty one.
    expect(bestTarget(state, column(2, 0))).toEqual(onColumn(1));
  });

  test('points', () => {
    const state = table(['-C5 H2', 'S3', '-C9 D2', 'H8'], { waste: cards('S7'), score: 7 }, [0, 1, 0, 0]);
    const scored = (source: CardSource, target: CardTarget) =>
      move(state, source, target, 'easy', 9).score - 7;
    // 15 for reaching home and 5 for the card turned beneath make 20.
    expect(scored(column(0, 1), onSlot(1))).toBe(20);
    expect(scored(WASTE, onColumn(3))).toBe(10);
    // From column to column only the turned card counts.
    expect(scored(column(2, 1), onColumn(1))).toBe(5);
    const back = table(['S3'], { score: 7 }, [0, 2, 0, 0]);
    const returned = move(back, { from: 'foundation', slot: 1 }, onColumn(0), 'easy', 9);
    // Taking a card back costs 10, but the score stops at zero: 7 - 10 becomes 0. It still counts
    // as a move.
    expect([returned.score, returned.moves, returned.foundations[1].length]).toEqual([0, 1, 1]);
    const first = move(table(['S3', 'H2'], { score: 50 }, [0, 1, 0, 0]), column(1, 0), onSlot(1), 'easy', 9);
    const taken = move(first, { from: 'foundation', slot: 1 }, onColumn(0), 'easy', 9);
    const second = move(taken, column(0, 1), onSlot(1), 'easy', 9);
    // The first trip home brings 15, taking the card back costs 10, and the second trip brings
    // only 10: 50, 65, 55, 65. Going back and forth therefore never earns anything.
    expect([first.score, taken.score, second.score]).toEqual([65, 55, 65]);
    // The two of hearts could legally lie on the three, yet a tap does not offer to take a card
    // back.
    expect(bestTarget(back, { from: 'foundation', slot: 1 })).toBeNull();
  });

  test.each([
    ['normal', 250, 800],
    ['easy', 0, 949],
    ['hard', 1000, 800],
  ] as const)('winning on %s after %s seconds adds %s', (difficulty, seconds, bonus) => {
    // The last king brings its usual 15 on top of the bonus. That is 500, plus what is left of 400
    // seconds, plus the part for difficulty: normal after 250 gives 500 + 150 + 150 = 800. Zero
    // seconds count as one, hence 399 and not 400 on easy, and past 400 seconds the time part
    // stays at 0.
    const won = move(table(['D13'], {}, [13, 13, 13, 12]), column(0, 0), onSlot(3), difficulty, seconds);
    expect([won.won, won.score]).toEqual([true, 15 + bonus]);
    // A won game is final: undo and the stock leave it as it is, and it counts neither as dead nor
    // as ready to finish.
    expect([undo(won), drawStock(won), deadlocked(won), canAutoFinish(won)]).toEqual([
      won,
      won,
      false,
      false,
    ]);
  });
});

test('the stock turns in order, again and again', () => {
  const names = (pile: readonly SolitaireCard[]) => pile.map(({ suit, rank }) => `${suit}${rank}`).join(' ');
  const state = table([], { stock: cards('-S1 -S2 -S3 -S4 -S5'), draw: 3, score: 10 });
  const first = drawStock(state);
  // The top of the stock is its last card, so S5 is turned first and S3 ends up on top of the
  // waste.
  expect([names(first.waste), names(first.stock)]).toEqual(['S5 S4 S3', 'S1 S2']);
  // Only two cards are left for a draw of three, and both are turned.
  const second = drawStock(first);
  expect(names(second.waste)).toBe('S5 S4 S3 S2 S1');
  // Turning the waste over restores the very order of the first round. This is free when drawing
  // three, though it counts as a move.
  expect(drawStock(second)).toMatchObject({ stock: state.stock, waste: [], score: 10, moves: 3 });
  // Drawing one, the same step costs 15, and 10 - 15 is held at 0.
  expect(drawStock({ ...second, draw: 1 }).score).toBe(0);
  const empty = table([]);
  // With no card to turn, the same object must come back, since callers compare by identity.
  expect(drawStock(empty)).toBe(empty);
});

test('undo goes back 120 steps', () => {
  let state = deal(1, seeded(2));
  for (let i = 0; i < 121; i += 1) state = drawStock(state);
  for (let i = 0; i < 125; i += 1) state = undo(state);
  // After 121 turns the oldest of the 120 kept states is the one after the first turn. The last
  // five undos find nothing and change nothing.
  expect([state.moves, state.past.length]).toEqual([1, 0]);
});

test('hints: home first, then whole runs', () => {
  // The jack could go on the queen, but an ace that can go home is named first.
  expect(hint(table(['S13 H12', 'C11', 'D1']))).toEqual({ source: column(2, 0), target: onSlot(3) });
  // The jack alone would fit the other queen. The hint moves the run from its lowest open card
  // instead, which also uncovers the hidden two.
  expect(hint(table(['-S2 H12 C11', 'S13', 'D12']))).toEqual({ source: column(0, 1), target: onColumn(1) });
  // Moving the jack would only split an open run, so no hint is given.
  expect(hint(table(['S13 H12 C11', 'D12']))).toBeNull();
});

/** Follows the hints and turns the stock in between; answers every state on the way. */
function playThrough(draw: 1 | 3, seed: number): SolitaireState[] {
  const states = [deal(draw, seeded(seed))];
  // Idle counts the stock turns since the last hint. Drawing one, a full round takes at most 24
  // turns and one to turn the waste back, so 26 without a hint cover every position of the stock.
  for (let idle = 0; idle < 26; ) {
    const state = frozen(states[states.length - 1]);
    const tip = hint(state);
    const next = tip ? move(state, tip.source, tip.target, 'normal', 100) : drawStock(state);
    // The same object means that nothing is left to turn, as after a win.
    if (next === state) break;
    idle = tip ? 0 : idle + 1;
    states.push(next);
  }
  return states;
}

/** Everything that can be reached, by any legal move at all; stops at the first card gained. */
function canGain(start: SolitaireState): boolean {
  // No legal step lowers this sum: a card taken back from a foundation lies open in a column, and
  // stock turns do not touch it. Any rise is therefore real progress.
  const gained = ({ foundations, columns }: SolitaireState) =>
    foundations.flat().length + columns.flat().filter(({ up }) => up).length;
  const seen = new Set<string>();
  const open = [start];
  for (let state = open.pop(); state; state = open.pop()) {
    if (gained(state) > gained(start)) return true;
    // The length of the waste is enough here. Playing a card from it raises the sum and ends the
    // search, so until then the order of stock and waste is fixed. Each foundation is likewise
    // known by its length.
    const key = JSON.stringify([
      state.columns,
      state.waste.length,
      state.foundations.map((pile) => pile.length),
    ]);
    if (seen.has(key)) continue;
    seen.add(key);
    // Undo history plays no part in what can be reached, and would only grow along the search.
    const here = { ...state, past: [] };
    const sources: CardSource[] = [
      WASTE,
      ...SUITS.map((_, slot): CardSource => ({ from: 'foundation', slot })),
      ...state.columns.flatMap((pile, at) => pile.map((_, index) => column(at, index))),
    ];
    const targets = [...SUITS.map((_, slot) => onSlot(slot)), ...state.columns.map((_, at) => onColumn(at))];
    for (const source of sources)
      for (const target of targets)
        if (canMove(here, source, target)) open.push(move(here, source, target, 'normal', 1));
    // If there is nothing to turn, the same state comes back and is skipped as seen.
    open.push(drawStock(here));
  }
  return false;
}

test('no game on its way to a win is called dead, and from a dead one nothing can be gained', () => {
  let wins = 0;
  let dead = 0;
  for (let seed = 0; seed < 200; seed += 1) {
    const states = playThrough(seed % 2 ? 3 : 1, seed);
    const last = states[states.length - 1];
    if (last.won) {
      wins += 1;
      expect(states.some(deadlocked)).toBe(false);
      // A game may win without ever passing such a state; then the last one stands in and the loop
      // below has nothing to do.
      const finishing = states.find(canAutoFinish);
      let state = finishing ?? last;
      // Each automatic step sends one card home, so 52 are enough for any table.
      for (let i = 0; i < 52 && !state.won; i += 1) state = autoStep(state, 'normal', 100);
      expect(state.won).toBe(true);
    } else if (deadlocked(last)) {
      dead += 1;
      expect(canGain(last)).toBe(false);
    }
  }
  // These floors keep the test from passing because one of its branches hardly ever ran.
  expect(wins).toBeGreaterThan(20);
  expect(dead).toBeGreaterThan(5);
});

test('a foundation card that can come back keeps a game alive', () => {
  // No card here fits on another, and the lone king gains nothing from an empty column. The two of
  // hearts could only come back onto a black three.
  const stuck = ['S13', 'S9', 'C9', 'S6'];
  expect(deadlocked(table(stuck, {}, [0, 2, 0, 0]))).toBe(true);
  expect(deadlocked(table([...stuck, 'S3'], {}, [0, 2, 0, 0]))).toBe(false);
  // Drawing one, the eight gets its turn on top of the waste and fits a black nine.
  expect(deadlocked(table(stuck, { stock: cards('-H8 -D4') }, [0, 2, 0, 0]))).toBe(false);
  // Drawing three, the eight never comes to lie on top.
  expect(deadlocked(table(stuck, { stock: cards('-D4 -H8 -D2'), draw: 3 }, [0, 2, 0, 0]))).toBe(true);
});
