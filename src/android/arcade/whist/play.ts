/*
 * Runs the play of a whist hand from the first lead to the score and on to the next deal. A card
 * play checks legality, adds to the trick and passes the turn; the fourth card closes the trick,
 * and the thirteenth trick closes the hand. Closing a hand scores it and either leaves it in
 * hand_over or finishes the match. From hand_over, the next-hand action deals again through
 * dealHand. Refusals return the state they were given, with an error.
 */
import {
  addToTeam,
  inWords,
  otherTeam,
  type Seat,
  type StepResult,
  type Team,
  type TeamPair,
} from '@/android/arcade/seats';
import { whistCardLabel, whistNextSeat, whistTeamOf, whistTrickWinner } from '@/android/arcade/whist/cards';
import { dealHand } from '@/android/arcade/whist/deal';
import {
  bidCalled,
  logged,
  openTrick,
  teamLetter,
  turnTo,
  type WhistHandRecap,
  type WhistState,
} from '@/android/arcade/whist/state';
import type { Random } from '@/core/random';
import { isFew, type Pair } from '@/design/sentence';

const TRICKS_IN_HAND = 13;
/** Tricks that score nothing. */
const BOOK = 6;

export function getLegalWhistCardIds(state: WhistState, seat: Seat): string[] {
  if (state.phase !== 'play' || seat !== state.turnSeat) return [];
  const hand = state.hands[seat] ?? [];
  // For a leader the led suit is undefined, nothing matches and the whole hand is legal, just as
  // for a seat void in the suit. With spades led, S14 H3 allows S14 alone, while H2 D3 allows
  // both.
  const led = openTrick(state)[0]?.card.suit;
  const following = hand.filter((card) => card.suit === led);
  return (following.length > 0 ? following : hand).map((card) => card.id);
}

export function applyWhistPlayCard(
  state: WhistState,
  seat: Seat,
  cardId: string,
  actorName: string,
  now: number = Date.now(),
): StepResult<WhistState> {
  if (state.phase !== 'play') return { state, error: 'No hand is being played.' };
  if (seat !== state.turnSeat) return { state, error: 'It is not your turn.' };
  const card = state.hands[seat].find((held) => held.id === cardId);
  if (!card) return { state, error: 'Card is not in your hand.' };
  if (!getLegalWhistCardIds(state, seat).includes(cardId)) {
    return { state, error: 'You must follow the led suit.' };
  }

  // A finished trick still on the table counts as empty here, so this card replaces those four,
  // becomes the lead and resets leadSeat.
  const trick = openTrick(state);
  const played = logged(
    {
      ...state,
      hands: { ...state.hands, [seat]: state.hands[seat].filter((held) => held !== card) },
      leadSeat: trick.length === 0 ? seat : state.leadSeat,
      currentTrick: [...trick, { seat, card }],
      trickWinnerSeat: null,
      turnCount: state.turnCount + 1,
    },
    ['{name} played {card}', '{name}: {card}', { name: actorName, card: whistCardLabel(card) }],
    seat,
    now,
  );
  // The fourth card must not pass the turn to the next seat: closeTrick gives it to the trick's
  // winner.
  const closed = played.currentTrick.length === 4;
  return { state: closed ? closeTrick(played, now) : turnTo(played, whistNextSeat(seat), now) };
}

/**
 * Leaves currentTrick as it is, so the four cards stay visible until the winner leads.
 */
function closeTrick(state: WhistState, now: number): WhistState {
  const plays = state.currentTrick;
  const winnerSeat = whistTrickWinner(plays, state.trumpSuit).seat;
  const team = whistTeamOf(winnerSeat);
  const tricksPlayed = state.tricksPlayed + 1;
  const next = logged(
    {
      ...state,
      tricksPlayed,
      tricksWon: addToTeam(state.tricksWon, team, 1),
      trickWinnerSeat: winnerSeat,
      lastTrick: { plays, winnerSeat },
      leadSeat: winnerSeat,
    },
    [
      'Team {team} takes trick {trick}',
      'الأكلة {trick} للفريق {team}',
      { team: teamLetter(team), trick: tricksPlayed },
    ],
    winnerSeat,
    now,
  );
  // The turn moves before the hand may close, so closeHand finds the last trick's winner in
  // turnSeat for its event. It then clears the deadline set here.
  const led = turnTo(next, winnerSeat, now);
  return tricksPlayed < TRICKS_IN_HAND ? led : closeHand(led, now);
}

function closeHand(state: WhistState, now: number): WhistState {
  const { recap, result } = scoreHand(state);
  const scores = recap.scoreAfter;
  const scored = logged(
    { ...state, phase: 'hand_over', scores, handRecap: recap, turnDeadlineAt: null },
    result,
    state.turnSeat,
    now,
  );
  // Only one team scores in a hand, so both never reach the target together.
  const winner = scores.findIndex((score) => score >= state.target);
  // No score at the target gives -1; the match goes on and waits in hand_over for
  // applyWhistNextHand.
  if (winner < 0) return scored;
  const winnerTeam = winner as Team;
  return logged(
    { ...scored, phase: 'finished', winnerSeat: winnerTeam, winnerTeam },
    ['TEAM {team} WINS!', 'الفوز للفريق {team}!', { team: teamLetter(winnerTeam) }],
    winnerTeam,
    now,
  );
}

/**
 * Works out which team scores and how much, without changing the state; closeHand applies the
 * result. The branch depends on the contract and not the mode, so a bid hand that everyone passed
 * is scored as classic.
 */
function scoreHand(state: WhistState): { recap: WhistHandRecap; result: Pair } {
  const { contract, tricksWon } = state;
  let team: Team;
  let points: number;
  let made: boolean | null = null;
  let result: Pair;
  if (contract) {
    const declarers = whistTeamOf(contract.seat);
    const taken = tricksWon[declarers];
    made = taken >= contract.tricks;
    team = made ? declarers : otherTeam(declarers);
    // A made contract counts the tricks actually taken: 9 NT with 10 taken is 10 - 6 + 1 = 5. A
    // set one pays the other team by the level bid, however far it fell short: 9♥ with 8 taken
    // gives them 9 - 6 = 3.
    points = made ? taken - BOOK + (contract.suit === 'NT' ? 1 : 0) : contract.tricks - BOOK;
    const outcome: Pair = made
      ? ['made with {taken}', 'تم بـ{taken}', { taken }]
      : ['set ({taken})', 'انكسر ({taken})', { taken }];
    result = [
      'Contract {bid} {outcome} — Team {team} {points}',
      'العقد {bid} {outcome}. للفريق {team} {points}',
      { bid: bidCalled(contract), outcome, team: teamLetter(team), points: `+${points}` },
    ];
  } else {
    // Thirteen tricks cannot split evenly, so one team has at least 7 and the points run from 1 to
    // 7.
    team = tricksWon[0] > tricksWon[1] ? 0 : 1;
    points = tricksWon[team] - BOOK;
    const tricks = tricksWon[team];
    const values = { team: teamLetter(team), tricks, points: `+${points}` };
    result =
      tricks === TRICKS_IN_HAND
        ? [
            'Team {team} took {tricks} tricks — {points} GRAND SLAM',
            'الفريق {team} أخذ {tricks} أكلة: {points}، جراند سلام!',
            values,
          ]
        : [
            'Team {team} took {tricks} tricks — {points}',
            isFew(tricks)
              ? 'الفريق {team} أخذ {tricks} أكلات: {points}'
              : 'الفريق {team} أخذ {tricks} أكلة: {points}',
            values,
          ];
  }
  const scoreDelta: TeamPair = addToTeam([0, 0], team, points);
  const recap = {
    handNumber: state.handNumber,
    mode: state.mode,
    trumpSuit: state.trumpSuit,
    contract,
    tricksWon,
    made,
    scoreDelta,
    scoreAfter: addToTeam(state.scores, team, points),
    honors: state.handHonors,
    text: inWords(result).text,
  };
  return { recap, result };
}

/** Any seat may ask for the next hand. */
export function applyWhistNextHand(
  state: WhistState,
  seat: Seat,
  actorName: string,
  now: number = Date.now(),
  rng?: Random,
): StepResult<WhistState> {
  if (state.phase !== 'hand_over') return { state, error: 'The hand is still in progress.' };
  if (!state.activeSeats.includes(seat)) return { state, error: 'Invalid seat.' };
  const asked = logged(
    state,
    ['{name} dealt the next hand', '{name}: توزيع الجولة الجاية', { name: actorName }],
    seat,
    now,
  );
  // The whole old state goes in, and dealHand overwrites every hand field of it. Scores, target
  // and events survive, with the request logged ahead of the new opening line.
  const match = { ...asked, turnCount: state.turnCount + 1 };
  return { state: dealHand(match, whistNextSeat(state.dealer), state.handNumber + 1, now, rng) };
}
