/*
 * Plays one card, and deals the next hand once the old one is over. A legal card leaves the hand,
 * may bring out a declaration or the Baloot call, and joins the current trick. The fourth card
 * closes the trick and the eighth trick closes the hand, which is scored and leaves the match at
 * `hand_end` or `finished`. State goes through these steps as a value: they return a changed copy,
 * and later steps read what earlier ones set.
 */
import {
  type BalootCard,
  balootCardPoints,
  balootNextSeat,
  balootTeamOf,
  buildBalootDeck,
} from '@/android/arcade/baloot/cards';
import { dealFresh } from '@/android/arcade/baloot/deal';
import {
  declarable,
  projectsCalled,
  resolveProjects,
  winningProjects,
} from '@/android/arcade/baloot/projects';
import { scoreBalootHand } from '@/android/arcade/baloot/scoring';
import {
  type BalootHandResult,
  type BalootPlay,
  type BalootState,
  logged,
  turnTo,
} from '@/android/arcade/baloot/state';
import { balootTrickWinner, getBalootPlayReason } from '@/android/arcade/baloot/tricks';
import { addToTeam, type Seat, type StepResult, type TeamPair, teamCalled } from '@/android/arcade/seats';
import { type Random, shuffled } from '@/core/random';
import type { Pair } from '@/design/sentence';

const TRICKS_IN_HAND = 8;
const LAST_TRICK_RAW = 10;

export function applyBalootPlayCard(
  state: BalootState,
  seat: Seat,
  cardId: string,
  actorName: string,
  now: number = Date.now(),
): StepResult<BalootState> {
  // A refusal hands back the same state object with the reason as the error; the `!` on the lookup
  // below rests on this check.
  const reason = getBalootPlayReason(state, seat, cardId);
  if (reason) return { state, error: reason };

  const card = state.hands[seat].find((held) => held.id === cardId)!;
  // The card leaves the hand before the announcements, because announceBaloot tells the second of
  // the pair by finding no other one still held.
  const hand = state.hands[seat].filter((held) => held.id !== cardId);
  let next: BalootState = { ...state, hands: { ...state.hands, [seat]: hand } };
  next = declareWithFirstCard(next, seat, actorName, now);
  next = announceBaloot(next, seat, card, actorName, now);
  next = {
    ...next,
    currentTrick: [...state.currentTrick, { seat, card }],
    turnCount: state.turnCount + 1,
  };
  return {
    state: next.currentTrick.length < 4 ? turnTo(next, balootNextSeat(seat), now) : closeTrick(next, now),
  };
}

/** Who has not decided by the first card shows what there is to show. */
function declareWithFirstCard(state: BalootState, seat: Seat, actorName: string, now: number): BalootState {
  // Null alone means undecided. A seat that said no earlier has false here and stays silent.
  if (state.tricks.length > 0 || state.projectDeclarations[seat] !== null) return state;
  const projects = declarable(state.projects[seat]);
  const declares = projects.length > 0;
  // The decision is stored even with nothing to show, so null becomes false on the first card.
  const decided = { ...state, projectDeclarations: { ...state.projectDeclarations, [seat]: declares } };
  if (!declares) return decided;
  // The separator carries the inner exclamation marks and the template adds the last: a 50 and a
  // SIRA read "50! SIRA!".
  const shouts = projectsCalled(projects, '! ');
  return logged(decided, ['{name}: {shouts}!', '{name}: {shouts}!', { name: actorName, shouts }], seat, now);
}

/** King and Queen of trump are announced when the second of them falls. */
function announceBaloot(
  state: BalootState,
  seat: Seat,
  card: BalootCard,
  actorName: string,
  now: number,
): BalootState {
  const ofPair = ({ rank, suit }: BalootCard) => suit === state.trumpSuit && (rank === 'K' || rank === 'Q');
  // Playing the King with the Queen still in hand stays silent; the Queen, played later, finds no
  // partner left and is announced.
  const second =
    !state.balootAnnounced && seat === state.balootSeat && ofPair(card) && !state.hands[seat].some(ofPair);
  if (!second) return state;
  // The +2 is text alone; the points themselves are added by scoreBalootHand when the hand closes.
  const line: Pair = [
    '{name}: BALOOT! {points}',
    '{name}: بلوت! {points}',
    { name: actorName, points: '+2' },
  ];
  return logged({ ...state, balootAnnounced: true }, line, seat, now);
}

function closeTrick(state: BalootState, now: number): BalootState {
  const { mode, trumpSuit, currentTrick: plays } = state;
  const { seat: winnerSeat } = balootTrickWinner(plays, mode, trumpSuit) as BalootPlay;
  const team = balootTeamOf(winnerSeat);
  // Counted before this trick is added, so seven finished tricks mean that this is the eighth.
  const isLast = state.tricks.length === TRICKS_IN_HAND - 1;
  // The last trick starts from 10 instead of 0: a Sun trick of Ace, 7, 8 and 9 is worth 11 + 10 =
  // 21.
  const points = plays.reduce(
    (sum, play) => sum + balootCardPoints(play.card, mode, trumpSuit),
    isLast ? LAST_TRICK_RAW : 0,
  );

  let next = turnTo(
    {
      ...state,
      tricks: [...state.tricks, { plays, winnerSeat, points }],
      tricksWon: addToTeam(state.tricksWon, team, 1),
      trickRaw: addToTeam(state.trickRaw, team, points),
      currentTrick: [],
      leadSeat: winnerSeat,
    },
    winnerSeat,
    now,
  );
  // Runs once, as the first trick closes, when all four seats have played a card and so have
  // decided. It must come before closeHand, which scores the winning projects.
  if (!next.projectsResolved) {
    next = resolveProjects(next);
    if (next.projectWinnerTeam !== null) {
      const values = {
        team: teamCalled(next.projectWinnerTeam),
        projects: projectsCalled(winningProjects(next)),
      };
      const line: Pair = ['{team} projects count: {projects}', 'تنحسب مشاريع {team}: {projects}', values];
      next = logged(next, line, winnerSeat, now);
    }
  }
  return isLast ? closeHand(next, now) : next;
}

function closeHand(state: BalootState, now: number): BalootState {
  const buyerSeat = state.buyerSeat!;
  const result = scoreBalootHand({
    handNumber: state.handNumber,
    mode: state.mode!,
    trumpSuit: state.trumpSuit,
    buyerSeat,
    multiplier: state.multiplier,
    trickRaw: state.trickRaw,
    tricksWon: state.tricksWon,
    projects: winningProjects(state),
    projectWinnerTeam: state.projectWinnerTeam,
    balootTeam: state.balootSeat === null ? null : balootTeamOf(state.balootSeat),
  });
  const scores: TeamPair = [state.scores[0] + result.awarded[0], state.scores[1] + result.awarded[1]];
  const scored = logged({ ...state, scores, lastHandResult: result }, handLine(result), buyerSeat, now);

  // One side at the winning score is enough to end the match; below it the hand waits for somebody
  // to deal. With dealer 3 the turn goes to (3 + 2) % 4 = seat 1.
  if (Math.max(...scores) < state.winningScore) {
    // The seat that will bid first is the one expected to deal on.
    return turnTo({ ...scored, phase: 'hand_end' }, (state.dealer + 2) % 4, now);
  }
  // If both teams end level at or above the winning score, the buyers of this hand take the match.
  const winnerTeam = scores[0] === scores[1] ? result.buyerTeam : scores[0] > scores[1] ? 0 : 1;
  // `winnerSeat` gets the team number, 0 or 1, and not the seat of the last trick. The text names
  // the score needed: a team on 165 still "reach 152".
  return logged(
    { ...scored, phase: 'finished', winnerSeat: winnerTeam, winnerTeam, turnDeadlineAt: null },
    [
      '{team} reach {score} — match won!',
      'وصلوا {score}! الصكة أخذها {team}.',
      { team: teamCalled(winnerTeam), score: state.winningScore },
    ],
    winnerTeam,
    now,
  );
}

function handLine({ kabootTeam, khasara, buyerTeam, handNumber, awarded }: BalootHandResult): Pair {
  // A sweep is told first; scoring leaves `khasara` false in that case, so the two lines do not
  // compete.
  if (kabootTeam !== null) {
    const team = teamCalled(kabootTeam);
    return ['KABOOT! {team} swept all 8 tricks', 'كبوت! الأكلات الـ٨ كلها أخذها {team}', { team }];
  }
  if (khasara) {
    const team = teamCalled(1 - buyerTeam);
    return ['KHASARA — {team} take the hand', 'خسارة! الجولة أخذها {team}', { team }];
  }
  // One value, so that in Arabic, too, they stand in the order of the scores above them.
  const points = awarded.map((team) => `+${team}`).join(' / ');
  return ['Hand {hand}: {points}', 'الجولة {hand}: {points}', { hand: handNumber, points }];
}

/** Any seat may deal on, not only the one whose turn it is. */
export function applyBalootNextHand(
  state: BalootState,
  seat: Seat,
  actorName: string,
  now: number = Date.now(),
  rng: Random = Math.random,
): StepResult<BalootState> {
  // A finished match is refused here too, since its phase is no longer `hand_end`.
  if (state.phase !== 'hand_end') return { state, error: 'The hand is still in progress.' };
  if (!state.activeSeats.includes(seat)) return { state, error: 'Invalid seat.' };
  // The hand number goes up here, whereas a fresh deal after everybody passed keeps it.
  const handNumber = state.handNumber + 1;
  const match = { ...state, handNumber, turnCount: state.turnCount + 1 };
  const dealt = dealFresh(match, balootNextSeat(state.dealer), now, shuffled(buildBalootDeck(), rng));
  const line: Pair = [
    '{name} dealt hand {hand}',
    '{name}: توزيع الجولة {hand}',
    { name: actorName, hand: handNumber },
  ];
  return { state: logged(dealt, line, seat, now) };
}
