/*
 * Carries a Ludo match from one state to the next by rolls, moves and forfeits. A step checks the
 * given state, writes to a copy made by draftOf and answers with that copy, or with a refusal that
 * holds the old state. A turn runs in two phases: applyLudoRoll stores the die and opens phase
 * 'move', then applyLudoMove reads the stored die and either gives the same seat another roll or
 * passes the turn. The inner steps (capture, passTurn, finish, logEvent) change the draft in
 * place, so they must get a draft and not a state that is in use elsewhere.
 */
import type { Pair } from '@/design/sentence';
import {
  areTeammates,
  type GameStateCommon,
  inWords,
  lostFor,
  nextTurnDeadline,
  otherTeam,
  partnerSeatOf,
  rollDieSecure,
  type Seat,
  type Team,
  type Told,
  TURN_TIMEOUT_MS,
  teamCalled,
  teamIndexOf,
  withoutSeat,
  withSeat,
} from '../seats';
import { moveTold, toldOf } from './story';
import {
  colorCalled,
  colorName,
  globalTrackIndex,
  LUDO_HOME_PROGRESS,
  LUDO_SAFE_GLOBAL,
  LUDO_YARD,
  progressAfter,
} from './track';

export interface LudoEvent extends Told {
  /** Rises by one per entry, also after old entries are dropped. */
  seq: number;
  seat: Seat;
  /**
   * 'capture', 'win', 'auto' and 'forfeit' have no usual sentence in toldOf, so an event of these
   * kinds must bring its own `told`.
   */
  kind: 'roll' | 'no_move' | 'forfeit_three_sixes' | 'move' | 'capture' | 'home' | 'win' | 'auto' | 'forfeit';
  dice?: number;
  /**
   * Counts within the four tokens of the seat that owns the token, which is the partner's seat
   * while the player is helping.
   */
  tokenIndex?: number;
  capturedSeat?: Seat;
  capturedToken?: number;
}

export interface LudoState extends Omit<GameStateCommon, 'events'> {
  /**
   * A seat on turn may roll only in 'roll' and move only in 'move'; 'finished' refuses both, and
   * forfeits too.
   */
  phase: 'roll' | 'move' | 'finished';
  /** Four progress values per seat. */
  tokens: Record<Seat, number[]>;
  /** The last roll: it stays on show until the next one. */
  dice: number | null;
  /**
   * Sixes rolled in a row in the present turn, 0 to 2: a third one ends the turn and sets this
   * back to 0.
   */
  consecutiveSixes: number;
  /**
   * Counted for the seat that played the move, also when the token it moved was its partner's.
   */
  captures: Record<Seat, number>;
  /** Turns that were played for a seat because its player was away. */
  missedTurns: Record<Seat, number>;
  events: LudoEvent[];
}

/**
 * A refusal hands back the state the caller passed in, so `state` can be read in both cases.
 */
export type LudoResult<Extra = unknown> =
  | ({ ok: true; state: LudoState; error?: undefined } & Extra)
  | { ok: false; state: LudoState; error: string };

const EVENTS_KEPT = 40;

const refused = (state: LudoState, error: string) => ({ ok: false, state, error }) as const;

/** A copy whose fields, tokens and counts may be written; its lists may only be replaced. */
export function draftOf(state: LudoState): LudoState {
  const tokens: LudoState['tokens'] = {};
  // Lists are copied for the active seats only, so a write to one token cannot reach the state the
  // draft came from.
  for (const seat of state.activeSeats) tokens[seat] = [...state.tokens[seat]];
  return {
    ...state,
    tokens,
    captures: { ...state.captures },
    missedTurns: { ...state.missedTurns },
  };
}

export function logEvent(draft: LudoState, event: Omit<LudoEvent, 'seq' | 'text'>): void {
  // Counted on from the newest entry and not from the length of the list, which stays at 40 once
  // entries are dropped.
  const seq = (draft.events.at(-1)?.seq ?? 0) + 1;
  const { text } = inWords(toldOf(event)!);
  // With 40 kept, slice(-39) leaves the newest 39 entries and the new one makes 40. The list is
  // replaced, not pushed to, because the draft still shares it with the old state.
  draft.events = [...draft.events.slice(1 - EVENTS_KEPT), { seq, ...event, text }];
}

export const withSeatInOrder = (seats: Seat[], seat: Seat): Seat[] =>
  [...withSeat(seats, seat)].sort((a, b) => a - b);

export function createInitialLudoState(
  seats: readonly Seat[],
  { teamMode = false, nowMs = Date.now() }: { teamMode?: boolean; nowMs?: number } = {},
): LudoState {
  // A team match seats all four and ignores `seats`. Otherwise doubles are dropped and the order
  // is made ascending, which is the order of play: [3, 0, 3] becomes [0, 3], and seat 0 begins.
  const activeSeats = teamMode ? [0, 1, 2, 3] : [...new Set(seats)].sort((a, b) => a - b);
  return {
    activeSeats,
    tokens: Object.fromEntries(activeSeats.map((seat) => [seat, Array(4).fill(LUDO_YARD)])),
    turnSeat: activeSeats[0] ?? 0,
    phase: 'roll',
    dice: null,
    consecutiveSixes: 0,
    winnerSeat: null,
    winnerTeam: null,
    turnCount: 0,
    captures: Object.fromEntries(activeSeats.map((seat) => [seat, 0])),
    events: [],
    teamMode,
    turnDeadlineAt: nowMs + TURN_TIMEOUT_MS,
    autoPlaySeats: [],
    missedTurns: {},
    forfeitedSeats: [],
  };
}

export const seatAllTokensHome = (state: LudoState, seat: Seat): boolean =>
  state.tokens[seat]?.every((progress) => progress === LUDO_HOME_PROGRESS) ?? false;

/** The seat whose tokens this seat moves: its partner's once its own are all home. */
export function effectiveMoveSeat(state: LudoState, seat: Seat): Seat {
  // Outside team mode a seat moves its own tokens even when they are all home, and so has no legal
  // move.
  if (!state.teamMode || !seatAllTokensHome(state, seat)) return seat;
  const partner = partnerSeatOf(seat);
  // When the partner is done as well, the answer falls back to the seat itself.
  return state.activeSeats.includes(partner) && !seatAllTokensHome(state, partner) ? partner : seat;
}

export function getLegalTokenIndices(state: LudoState, seat: Seat, dice: number): number[] {
  const tokens = state.tokens[effectiveMoveSeat(state, seat)] ?? [];
  return tokens.flatMap((progress, index) => {
    // A token in the yard needs a six to leave, and one that is home no longer moves.
    const free = progress === LUDO_YARD ? dice === 6 : progress < LUDO_HOME_PROGRESS;
    // Home must be reached exactly. From 51 a five gives 56 and is legal, while a six gives 57 and
    // is not.
    return free && progressAfter(progress, dice) <= LUDO_HOME_PROGRESS ? [index] : [];
  });
}

/**
 * Null stands both for no legal token and for a choice between several.
 */
export function getForcedAutoMoveToken(state: LudoState, seat: Seat, dice: number): number | null {
  const legal = getLegalTokenIndices(state, seat, dice);
  return legal.length === 1 ? legal[0] : null;
}

/** The seat that plays after this one, leaving out those who left. */
export function nextSeatOf(state: LudoState, seat: Seat): Seat {
  const { activeSeats, forfeitedSeats } = state;
  const position = activeSeats.indexOf(seat);
  if (position < 0) return seat;
  // The seat itself comes last, so it plays again if everyone else has left. With seats [0, 1, 3]
  // and seat 1 the order is 3, 0, 1; if 3 has forfeited, 0 is next.
  const following = [...activeSeats.slice(position + 1), ...activeSeats.slice(0, position + 1)];
  return following.find((other) => !forfeitedSeats.includes(other)) ?? following[0];
}

/**
 * Leaves `dice` as it is, so that the roll stays on show. The seat must change before the deadline
 * is worked out, as that is done from the draft.
 */
function passTurn(draft: LudoState, now: number): void {
  draft.consecutiveSixes = 0;
  draft.turnSeat = nextSeatOf(draft, draft.turnSeat);
  draft.phase = 'roll';
  draft.turnDeadlineAt = nextTurnDeadline(draft, now);
}

function finish(draft: LudoState, winnerSeat: Seat, winnerTeam: Team | null): void {
  draft.phase = 'finished';
  draft.winnerSeat = winnerSeat;
  draft.winnerTeam = winnerTeam;
  // No turn is running any more, so there is no deadline to keep.
  draft.turnDeadlineAt = null;
}

export function applyLudoRoll(
  state: LudoState,
  seat: Seat,
  dice: number = rollDieSecure(),
  now: number = Date.now(),
): LudoResult<{ dice: number }> {
  if (state.phase === 'finished') return refused(state, 'Game is already finished.');
  if (seat !== state.turnSeat) return refused(state, 'Not your turn.');
  if (state.phase !== 'roll') return refused(state, 'Move a token before rolling again.');
  if (!Number.isInteger(dice) || dice < 1 || dice > 6) return refused(state, 'Invalid dice value.');

  const next = draftOf(state);
  next.dice = dice;
  next.turnCount += 1;
  // The count holds the sixes before this one, so 2 means that this is the third. This is tested
  // before the legal moves, so a third six is lost even if a token could use it.
  if (dice === 6 && state.consecutiveSixes >= 2) {
    logEvent(next, { seat, kind: 'forfeit_three_sixes', dice });
    passTurn(next, now);
  } else if (getLegalTokenIndices(state, seat, dice).length === 0) {
    // Covers a six as well: if no token can use it, the turn passes without a bonus roll.
    logEvent(next, { seat, kind: 'no_move', dice });
    passTurn(next, now);
  } else {
    // Partner tokens are in play for this roll, which only changes the words of the entry.
    const helping = effectiveMoveSeat(state, seat) !== seat;
    next.consecutiveSixes = dice === 6 ? state.consecutiveSixes + 1 : 0;
    next.phase = 'move';
    next.turnDeadlineAt = nextTurnDeadline(next, now);
    const told: Pair | undefined = helping
      ? ['Rolled {dice} (helping partner).', 'الرمية {dice} لقطع الخوي.', { dice }]
      : undefined;
    logEvent(next, { seat, kind: 'roll', dice, told });
  }
  return { ok: true, state: next, dice };
}

/** Enemy tokens that stand alone on the square go back to their yard. Answers whether any did. */
function capture(
  draft: LudoState,
  seat: Seat,
  moved: { owner: Seat; tokenIndex: number; dice: number },
  nameOf: (seat: Seat) => string,
): boolean {
  // The token must already stand on its new square in the draft, because the square is read from
  // there.
  const { owner, tokenIndex, dice } = moved;
  const square = globalTrackIndex(owner, draft.tokens[owner][tokenIndex]);
  // A token in its home lane or at home has no shared square and so captures nothing.
  if (square === null || LUDO_SAFE_GLOBAL.has(square)) return false;
  let captured = false;
  for (const enemy of draft.activeSeats) {
    if (enemy === owner || areTeammates(draft, owner, enemy)) continue;
    // Progress counts from each seat's own entry, so tokens are compared by shared square: seat 0
    // at progress 15 and seat 1 at progress 2 (13 + 2) both stand on 15.
    const there = draft.tokens[enemy].flatMap((progress, index) =>
      globalTrackIndex(enemy, progress) === square ? [index] : [],
    );
    // Two or more tokens of one enemy protect each other. Each enemy is judged apart, so one move
    // can send home single tokens of several enemies.
    if (there.length !== 1) continue;
    captured = true;
    draft.tokens[enemy][there[0]] = LUDO_YARD;
    draft.captures[seat] = (draft.captures[seat] ?? 0) + 1;
    logEvent(draft, {
      seat,
      kind: 'capture',
      dice,
      tokenIndex,
      capturedSeat: enemy,
      capturedToken: there[0],
      told: [
        '{name} ate {other}! Bonus roll!',
        '{name}: أكلة! والمأكول {other}. رمية زيادة!',
        { name: nameOf(seat), other: nameOf(enemy) },
      ],
    });
  }
  return captured;
}

export function applyLudoMove(
  state: LudoState,
  seat: Seat,
  tokenIndex: number,
  now: number = Date.now(),
  nameOf: (seat: Seat) => string = colorName,
): LudoResult<{ captured: boolean; reachedHome: boolean; won: boolean }> {
  const { dice } = state;
  if (state.phase === 'finished') return refused(state, 'Game is already finished.');
  if (seat !== state.turnSeat) return refused(state, 'Not your turn.');
  if (state.phase !== 'move' || dice === null) return refused(state, 'Roll the die first.');
  if (![0, 1, 2, 3].includes(tokenIndex)) return refused(state, 'Invalid token.');
  if (!getLegalTokenIndices(state, seat, dice).includes(tokenIndex)) {
    return refused(state, 'That token cannot make this move.');
  }

  const next = draftOf(state);
  // Read from the state before the move. If this move brings the seat's last token home, the draft
  // would already name the partner.
  const owner = effectiveMoveSeat(state, seat);
  const from = state.tokens[owner][tokenIndex];
  const to = progressAfter(from, dice);
  // Written before capture and the tests for home, which all look at the draft.
  next.tokens[owner][tokenIndex] = to;

  const captured = capture(next, seat, { owner, tokenIndex, dice }, nameOf);
  const reachedHome = to === LUDO_HOME_PROGRESS;
  const allHome = seatAllTokensHome(next, seat);
  // In team mode both partners must have all tokens home, whichever of them moves last.
  const won = allHome && (!next.teamMode || seatAllTokensHome(next, partnerSeatOf(seat)));
  if (won) {
    const team = next.teamMode ? teamIndexOf(seat) : null;
    finish(next, seat, team);
    const winner = team === null ? colorCalled(seat) : teamCalled(team);
    const told: Pair = ['{winner} wins the match!', 'الفايز: {winner}!', { winner }];
    logEvent(next, { seat, kind: 'win', dice, tokenIndex, told });
    return { ok: true, state: next, captured, reachedHome, won };
  }

  if (reachedHome) {
    // True only for the move that brings the player's own last token home; later moves have the
    // partner as owner.
    const nowHelping = next.teamMode && owner === seat && allHome;
    const told: Pair | undefined = nowHelping
      ? ['All 4 Home! Now helping partner!', 'الأربع وصلوا البيت! الدور على قطع الخوي!']
      : undefined;
    logEvent(next, { seat, kind: 'home', dice, tokenIndex, told });
  } else if (!captured) {
    const told = moveTold(from === LUDO_YARD, owner !== seat, dice);
    logEvent(next, { seat, kind: 'move', dice, tokenIndex, told });
  }

  // Any of the three earns one more roll for the same seat. After a six the count of sixes stays,
  // so sixes on bonus rolls still add up to the limit.
  if (dice === 6 || captured || reachedHome) {
    if (dice !== 6) next.consecutiveSixes = 0;
    next.phase = 'roll';
    next.turnDeadlineAt = nextTurnDeadline(next, now);
  } else {
    passTurn(next, now);
  }
  return { ok: true, state: next, captured, reachedHome, won };
}

/** A roll asked for by the player in person: it ends auto-play, and a single legal token moves by itself. */
export function applyLudoPlayerRoll(
  state: LudoState,
  seat: Seat,
  now: number = Date.now(),
  nameOf: (seat: Seat) => string = colorName,
  dice: number = rollDieSecure(),
): LudoResult<{ dice: number }> {
  // The draft takes the player's return first, so that the roll and its deadline are worked out
  // with auto-play already off.
  const present = draftOf(state);
  present.autoPlaySeats = withoutSeat(state.autoPlaySeats, seat);
  present.missedTurns[seat] = 0;
  const rolled = applyLudoRoll(present, seat, dice, now);
  // Answers with the original state, so a refused roll does not end auto-play either.
  if (!rolled.ok) return refused(state, rolled.error);
  // The roll has already passed the turn, so there is nothing to move.
  if (rolled.state.phase !== 'move') return rolled;
  const forced = getForcedAutoMoveToken(rolled.state, seat, dice);
  if (forced === null) return rolled;
  const moved = applyLudoMove(rolled.state, seat, forced, now, nameOf);
  return moved.ok ? { ok: true, state: moved.state, dice } : refused(state, moved.error);
}

export function setSeatAutoPlay(
  state: LudoState,
  seat: Seat,
  on: boolean,
  now: number = Date.now(),
): LudoState {
  const next = draftOf(state);
  next.autoPlaySeats = on
    ? withSeatInOrder(state.autoPlaySeats, seat)
    : withoutSeat(state.autoPlaySeats, seat);
  if (!on) next.missedTurns[seat] = 0;
  // Only the seat on turn has a running deadline that its auto-play can affect; a finished match
  // keeps its null.
  if (seat === next.turnSeat && next.phase !== 'finished') {
    next.turnDeadlineAt = nextTurnDeadline(next, now);
  }
  return next;
}

/** How far a seat has come; decides who wins when the others have left. */
function progressScoreForSeat(state: LudoState, seat: Seat): number {
  const tokens = state.tokens[seat];
  if (!tokens) return -1;
  // A token in the yard counts 0, one on its way its progress + 1, one at home 120. So [56, 10,
  // -1, -1] gives 120 + 11 + 0 + 0 = 131, and one token at home outweighs two at 55 (112).
  return tokens.reduce((sum, at) => sum + (at === LUDO_HOME_PROGRESS ? 120 : at + 1), 0);
}

export function applyLudoForfeit(
  state: LudoState,
  seat: Seat,
  name: string,
  humanSeats: ReadonlySet<Seat>,
  now: number = Date.now(),
): LudoResult {
  if (state.phase === 'finished') return refused(state, 'Game is already finished.');
  if (!state.activeSeats.includes(seat)) return refused(state, 'Seat is not in this match.');
  if (state.forfeitedSeats.includes(seat)) {
    return refused(state, 'You have already forfeited this match.');
  }

  const next = draftOf(state);
  // Must be set before passTurn, which skips the seats listed here.
  next.forfeitedSeats = withSeatInOrder(state.forfeitedSeats, seat);
  next.autoPlaySeats = withoutSeat(state.autoPlaySeats, seat);
  next.turnCount += 1;

  // One forfeit ends a team match: the other team wins, and its first active seat stands as
  // winner.
  if (next.teamMode) {
    const team = otherTeam(teamIndexOf(seat));
    finish(next, next.activeSeats.find((other) => teamIndexOf(other) === team) ?? 0, team);
    logEvent(next, { seat, kind: 'forfeit', told: lostFor(name, teamCalled(team)) });
    return { ok: true, state: next };
  }

  // Takes the tokens off the track, where they could otherwise still be captured or block a
  // capture.
  next.tokens[seat] = Array(4).fill(LUDO_YARD);
  const remaining = next.activeSeats.filter((other) => !next.forfeitedSeats.includes(other));
  // The match goes on only with at least two seats left and a person in one of them.
  if (remaining.length >= 2 && remaining.some((other) => humanSeats.has(other))) {
    logEvent(next, {
      seat,
      kind: 'forfeit',
      told: ['{name} forfeited the match.', 'انسحاب {name}.', { name }],
    });
    // If someone else is on turn, their die, phase and deadline stay untouched.
    if (next.turnSeat === seat) {
      next.dice = null;
      passTurn(next, now);
    }
    return { ok: true, state: next };
  }

  // Only a higher score replaces the best so far, so a tie goes to the earlier seat. With nobody
  // left, the first active seat is taken.
  const winner = remaining.reduce(
    (best, other) => (progressScoreForSeat(next, other) > progressScoreForSeat(next, best) ? other : best),
    remaining[0] ?? next.activeSeats[0],
  );
  finish(next, winner, null);
  logEvent(next, { seat, kind: 'forfeit', told: lostFor(name, colorCalled(winner)) });
  return { ok: true, state: next };
}
