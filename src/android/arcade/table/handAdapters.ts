// The games of cards and tiles: each player holds a hand that the others must not see.

import { randomInt } from '@/core/random';
import { applyBalootBid, applyBalootDouble } from '../baloot/bidding';
import { stepBalootBotsIfNeeded } from '../baloot/bots';
import { createInitialBalootState } from '../baloot/deal';
import { applyBalootNextHand, applyBalootPlayCard } from '../baloot/play';
import { applyBalootDeclareProjects } from '../baloot/projects';
import type { BalootState } from '../baloot/state';
import { redactBalootStateForViewer } from '../baloot/view';
import type { Difficulty } from '../difficulty';
import { stepDominoBotsIfNeeded } from '../dominoes/bots';
import type { DominoEnd } from '../dominoes/chain';
import {
  applyDominoDraw,
  applyDominoNextRound,
  applyDominoPass,
  applyDominoPlay,
  createInitialDominoesState,
} from '../dominoes/rules';
import type { DominoesState } from '../dominoes/state';
import { redactDominoesStateForViewer } from '../dominoes/view';
import { seatsForPlayerCount } from '../seats';
import { stepTileRunTurn, TILE_RUN_AUTO_TURN_MS } from '../tileRun/bots';
import {
  applyTileRunCommit,
  applyTileRunDraw,
  createInitialTileRunState,
  type TileRunState,
} from '../tileRun/rules';
import { redactTileRunStateForViewer } from '../tileRun/view';
import { applyWhistBid } from '../whist/bidding';
import { stepWhistBotsIfNeeded } from '../whist/bots';
import type { WhistBidSuit } from '../whist/cards';
import { createInitialWhistState } from '../whist/deal';
import { applyWhistNextHand, applyWhistPlayCard, getLegalWhistCardIds } from '../whist/play';
import type { WhistState } from '../whist/state';
import { redactWhistStateForViewer } from '../whist/view';
import { stepZembOneBotsIfNeeded } from '../zembOne/bots';
import {
  applyZembOneCallOne,
  applyZembOneDraw,
  applyZembOnePass,
  applyZembOnePlayCard,
  createInitialZembOneState,
} from '../zembOne/rules';
import type { ZembOneState } from '../zembOne/state';
import { redactZembOneStateForViewer } from '../zembOne/view';
import { firstSeats, indexOf, type OfflineGameAdapter, textOf } from './adapter';

/**
 * An end named in a move is looked up here, so the rules get one of these five or the move is
 * refused before it reaches them.
 */
const DOMINO_ENDS: DominoEnd[] = ['center', 'left', 'right', 'top', 'bottom'];

export const dominoes: OfflineGameAdapter<DominoesState> = {
  places: firstSeats,
  create({ seats, teams, rules }, { now, random }) {
    // Only "all_fives" is passed on; the empty string and anything unknown become the classic
    // game.
    const mode = rules === 'all_fives' ? rules : 'classic';
    return createInitialDominoesState(seats, { mode, teamMode: teams, nowMs: now, random });
  },
  // The three named actions are settled first, and everything else counts as laying a tile. That
  // is why the end is checked only after them: a draw or a pass has none.
  act(state, seat, move, { now, random }) {
    if (move.action === 'draw_tile') return applyDominoDraw(state, seat, now);
    if (move.action === 'pass') return applyDominoPass(state, seat, now);
    if (move.action === 'next_round') return applyDominoNextRound(state, seat, now, random);
    const end = DOMINO_ENDS.find((known) => known === move.end);
    if (!end) return { state, error: 'That end is not open.' };
    return applyDominoPlay(state, seat, textOf(move.tileId), end, now);
  },
  bot: (state, seat, _difficulty, { now, random, nameOf }) =>
    stepDominoBotsIfNeeded(state, new Set([seat]), nameOf, now, random),
  project: redactDominoesStateForViewer,
  pause: () => 900,
};

/** How often an easy bot draws although it may have had something to lay. */
const TILE_RUN_OVERSIGHT = 0.25;

export const tileRun: OfflineGameAdapter<TileRunState> = {
  places: firstSeats,
  create: ({ seats, teams }, { now, random }) => createInitialTileRunState(seats, now, teams, random),
  // Every action but a draw is a proposal for the whole table, not for a single tile.
  act(state, seat, move, { now, nameOf }) {
    if (move.action === 'draw_tile') return applyTileRunDraw(state, seat, nameOf(seat), now);
    // The rules check the shape of the proposed table themselves.
    return applyTileRunCommit(state, seat, move.nextTableTileIds as string[][], nameOf(seat), now);
  },
  // The chance is drawn for easy bots alone, so the other levels take no number from the random
  // source here. With 0.25, about one easy step in four draws without looking for something to
  // lay.
  bot: (state, seat, difficulty, { now, random, nameOf }) =>
    difficulty === 'easy' && random() < TILE_RUN_OVERSIGHT
      ? applyTileRunDraw(state, seat, nameOf(seat), now).state
      : stepTileRunTurn(state, new Set([seat]), nameOf, now),
  project: redactTileRunStateForViewer,
  pause: () => TILE_RUN_AUTO_TURN_MS,
};

/** How often an opponent plays any card at all. The player's partner never does. */
const WHIST_BLUNDERS: Record<Difficulty, number> = { easy: 0.4, normal: 0.12, hard: 0 };
/**
 * The seat opposite seat 0, where the player is taken to sit. It is an index into four fixed seats
 * and would be wrong for a table of another size.
 */
const PARTNER_SEAT = 2;

export const whist: OfflineGameAdapter<WhistState> = {
  places: () => firstSeats(4),
  // The dealer and the cards come from the same random source, so a source that repeats its
  // numbers repeats the whole deal.
  create: ({ seats, rules }, { now, random }) =>
    createInitialWhistState(seats, { mode: rules, dealer: randomInt(4, random), nowMs: now, rng: random }),
  act(state, seat, move, { now, random, nameOf }) {
    const name = nameOf(seat);
    if (move.action === 'next_hand') return applyWhistNextHand(state, seat, name, now, random);
    // After the next hand and the bid, every other action is a card played. A missing card id
    // arrives as an empty string and is left to the rules to refuse.
    if (move.action !== 'bid') return applyWhistPlayCard(state, seat, textOf(move.cardId), name, now);
    const bid = { tricks: indexOf(move.tricks), suit: textOf(move.suit) as WhistBidSuit };
    // A pass outweighs the tricks and the suit, which may then be absent: they have become -1 and
    // an empty string, and are not used.
    return applyWhistBid(state, seat, move.pass ? 'pass' : bid, name, now);
  },
  bot(state, seat, difficulty, { now, random, nameOf }) {
    // The cheap tests come first, so a number is drawn only for an opponent in play. At normal
    // about one card in eight is a blunder; at hard the limit is 0, which no draw falls below.
    if (state.phase === 'play' && seat !== PARTNER_SEAT && random() < WHIST_BLUNDERS[difficulty]) {
      // Even a blunder is picked from the legal cards, so it is a poor move but not a forbidden
      // one.
      const legal = getLegalWhistCardIds(state, seat);
      return applyWhistPlayCard(state, seat, legal[randomInt(legal.length, random)], nameOf(seat), now).state;
    }
    return stepWhistBotsIfNeeded(state, new Set([seat]), nameOf, 1, now, random);
  },
  project: redactWhistStateForViewer,
  // Four cards make a full trick, which stays twice as long so that people can read it.
  pause: (state) => (state.currentTrick.length === 4 ? 1300 : 650),
};

export const zembOne: OfflineGameAdapter<ZembOneState> = {
  places: seatsForPlayerCount,
  create: ({ seats, teams }, { random }) =>
    createInitialZembOneState(seats.length, { activeSeats: seats, teamMode: teams, rng: random }),
  act(state, seat, move, { now, random, nameOf }) {
    const name = nameOf(seat);
    // This rule returns a bare state, which is wrapped here to fit. So a call brings no error
    // back, unlike the other actions, which return their result whole.
    if (move.action === 'call_one') return { state: applyZembOneCallOne(state, seat, name) };
    if (move.action === 'draw_card') return applyZembOneDraw(state, seat, name, now, random);
    if (move.action === 'pass_turn') return applyZembOnePass(state, seat, name, now);
    // The colour is passed with every card, and is an empty string when the move names none.
    return applyZembOnePlayCard(state, seat, textOf(move.cardId), textOf(move.chosenColor), name, now);
  },
  // The difficulty is not used: these bots play alike at every level, as do those of dominoes and
  // baloot.
  bot: (state, seat, _difficulty, { now, random, nameOf }) =>
    stepZembOneBotsIfNeeded(state, new Set([seat]), nameOf, 1, now, random),
  project: redactZembOneStateForViewer,
  pause: () => 900,
};

export const baloot: OfflineGameAdapter<BalootState> = {
  // Always four seats, whatever number is asked for. The deal's teams and rules are not read when
  // the match is created.
  places: () => firstSeats(4),
  create: ({ seats }, { now, random }) =>
    createInitialBalootState(seats, now, { dealer: randomInt(4, random), rng: random }),
  act(state, seat, move, { now, random, nameOf }) {
    const name = nameOf(seat);
    switch (move.action) {
      case 'bid':
        return applyBalootBid(state, seat, textOf(move.bid), textOf(move.suit), name, now, random);
      case 'double':
        return applyBalootDouble(state, seat, textOf(move.choice), name, now);
      case 'declare_projects':
        // Only a real `true` declares; a missing field, a 1 or the word "true" reaches the rules
        // as false.
        return applyBalootDeclareProjects(state, seat, move.declare === true, name, now);
      case 'next_hand':
        return applyBalootNextHand(state, seat, name, now, random);
      // Playing a card has no name of its own here, so an unknown action is tried as one, with an
      // empty card id if it brings none.
      default:
        return applyBalootPlayCard(state, seat, textOf(move.cardId), name, now);
    }
  },
  bot: (state, seat, _difficulty, { now, random, nameOf }) =>
    stepBalootBotsIfNeeded(state, new Set([seat]), nameOf, 1, now, random),
  project: redactBalootStateForViewer,
  // A trick that was just taken stays on show for a while.
  pause: (state) => (state.currentTrick.length === 0 && state.tricks.length > 0 ? 1700 : 750),
};
