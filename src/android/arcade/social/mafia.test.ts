/*
 * Plays the Mafia rules through their public entry points: single moves, the end of a phase, each
 * viewer's projection and whole matches by bots. Most cases start from one fixed night or vote of
 * seven and chain moves, each of which must be accepted. The clock stands at 0, so a deadline
 * equals the length of its phase.
 */
import { expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { socialWin } from '../catalogue';
import { botName, firstSeats, type Seat } from '../seats';
import { frozen } from '../testing/matches';
import { applyMafiaAction, awaited, createMafiaState, endMafiaPhase, type MafiaState } from './mafia';
import { chooseMafiaMove } from './mafiaBots';
import { projectMafiaState } from './mafiaView';

/**
 * The index is the seat: 0 and 1 are the Mafia, 2 the Doctor, 3 the Detective, 4 to 6 citizens.
 * The moves below rely on it.
 */
const ROLES = ['mafia', 'mafia', 'doctor', 'detective', 'citizen', 'citizen', 'citizen'] as const;

const night: MafiaState = frozen({
  ...createMafiaState(firstSeats(7), 30_000, 0, seeded(1)),
  players: ROLES.map((role, seatIndex) => ({ seatIndex, role, alive: true })),
});
const vote: MafiaState = { ...night, phase: 'vote' };

type Move = [seat: Seat, action: string, targetSeat?: unknown];

const tried = (state: MafiaState, [seat, action, targetSeat]: Move) =>
  applyMafiaAction(frozen(state), seat, { action, targetSeat }, botName, 0);

/**
 * Plays the moves in order and fails at the first one refused, so a broken setup cannot pass for a
 * result.
 */
const after = (start: MafiaState, ...moves: Move[]) =>
  moves.reduce((before, move) => {
    const { state, error } = tried(before, move);
    expect(error).toBeUndefined();
    return state;
  }, start);

const out = (state: MafiaState) => state.players.flatMap(({ seatIndex, alive }) => (alive ? [] : seatIndex));

// With 6 and 4 each strike has one backer; the stable sort then leaves seat 0's choice first.
test.each([
  ['the Mafia agree', [4, 4], 5, [4]],
  ['they disagree: the earlier seat decides', [6, 4], 5, [6]],
  ['the Doctor guessed right', [4, 4], 4, []],
])('a night in which %s', (_, [first, second], saved, dead) => {
  const chosen = after(
    night,
    [0, 'night_kill', first],
    [1, 'night_kill', second],
    [2, 'night_save', saved],
    [3, 'night_inspect', 5],
  );
  // The town sleeps on, or it would see who chose last.
  expect([chosen.phase, chosen.phaseDeadlineAt]).toEqual(['night', 30_000]);
  // A day lasts four turns, 4 × 30,000 = 120,000.
  const day = endMafiaPhase(chosen, botName, 0);
  expect([day.phase, day.phaseDeadlineAt, out(day)]).toEqual(['day', 120_000, dead]);
});

// A yielding strike is dropped without an error once another of the Mafia has chosen. Alone, seat
// 0's pick of 6 counts; beside seat 1's choice of 4 it leaves no trace.
test('whom one of the Mafia has only picked as the night ends gives way to their partner’s choice', () => {
  const late = (state: MafiaState) =>
    applyMafiaAction(state, 0, { action: 'night_kill', targetSeat: 6, yields: true }, botName, 0).state;
  const alone = late(night);
  const beside = late(after(night, [1, 'night_kill', 4]));
  expect([alone, beside].map((state) => out(endMafiaPhase(state, botName, 0)))).toEqual([[6], [4]]);
});

const checked = after(night, [3, 'night_inspect', 1]);

test('the Detective has the answer while all cards still lie open', () => {
  expect(projectMafiaState(checked, 3).investigations).toEqual([{ round: 1, targetSeat: 1, isMafia: true }]);
  expect(endMafiaPhase(checked, botName, 0).investigations).toHaveLength(1);
});

// A refusal must hand back the state unchanged. Seats are compared strictly, so '4' is no seat,
// and a skip has to be null: a missing target is refused.
test.each<[string, MafiaState, Move]>([
  ['the Mafia strike their own', night, [0, 'night_kill', 1]],
  ['the Doctor protects the same player again', { ...night, doctorLastSavedSeat: 4 }, [2, 'night_save', 4]],
  ['the Detective checks a second player', checked, [3, 'night_inspect', 4]],
  ['a citizen strikes', night, [4, 'night_kill', 5]],
  ['a target is no seat', night, [0, 'night_kill', '4']],
  ['somebody votes at night', night, [4, 'cast_vote', 0]],
  ['a vote names nobody, not even a skip', vote, [4, 'cast_vote']],
  ['a leaver votes', after(vote, [4, 'forfeit']), [4, 'cast_vote', 0]],
])('refused: %s', (_, state, move) => {
  expect(tried(state, move)).toEqual({ state, error: expect.any(String) });
});

test.each([
  ['a clear leader', [4, 4, 0, null], [4]],
  ['two leaders', [4, 4, 0, 0], []],
  ['as many skips', [4, 4, null, null], []],
  ['no votes', [], []],
])('a vote with %s', (_, votes, dead) => {
  // The place in the list is the voter's seat. At most four of seven vote, so the phase is still
  // open when it is ended by hand.
  const cast = after(vote, ...votes.map((target, seat): Move => [seat, 'cast_vote', target]));
  const next = endMafiaPhase(cast, botName, 0);
  // From the second round a night has half a turn, 15,000, which the minimum raises to 20,000.
  expect([next.phase, next.round, next.phaseDeadlineAt, out(next)]).toEqual(['night', 2, 20_000, dead]);
});

// When seat 0 leaves, seat 4's vote against it is removed and seat 4 may vote again. Once seat 1
// goes too, no Mafia are left and the town wins at once.
test('leavers take the votes against them along, and can decide the match', () => {
  const one = after(vote, [4, 'cast_vote', 0], [0, 'forfeit']);
  expect(projectMafiaState(one, 4)).toMatchObject({ phase: 'vote', myHasVoted: false });
  expect(after(one, [1, 'forfeit']).winnerTeam).toBe('town');
});

test("a citizen's and a spectator's view is the same wherever the roles sit and whatever they choose", () => {
  // Turns the first four roles around: seats 0 to 3 become detective, doctor, mafia, mafia. Seat 4
  // stays a citizen, so its own card cannot make the views differ.
  const swapped = {
    ...night,
    players: night.players.map((player, seat) => ({ ...player, role: ROLES[3 - seat] ?? 'citizen' })),
  };
  const busy = after({ ...night, doctorLastSavedSeat: 6 }, [0, 'night_kill', 4], [2, 'night_save', 5]);
  for (const viewer of [4, null]) {
    expect(projectMafiaState(busy, viewer)).toEqual(projectMafiaState(swapped, viewer));
  }
  expect(projectMafiaState(busy, 1).mafiaSeats).toEqual([0, 1]);
});

test('bots finish matches of every size with legal moves, and both sides win some', () => {
  const winners = new Set<string | undefined>();
  for (let seed = 0; seed < 40; seed += 1) {
    const random = seeded(seed);
    // Sizes run from 5 to 12, five seeds for each.
    let state = createMafiaState(firstSeats(5 + (seed % 8)), 30_000, 0, random);
    while (state.phase !== 'finished' && state.round < 50) {
      const [player] = awaited(state);
      if (!player) {
        // Reached at night, which does not end by itself when everybody has chosen; a day or vote
        // moves on with its last choice.
        state = endMafiaPhase(state, botName, 0);
        continue;
      }
      const { seatIndex } = player;
      const move = chooseMafiaMove(projectMafiaState(state, seatIndex), seatIndex, random);
      state = after(state, [seatIndex, move.action, 'targetSeat' in move ? move.targetSeat : undefined]);
    }
    winners.add(socialWin({ game: 'mafia', state: projectMafiaState(state, null) })?.team);
  }
  // Equality also rules out an undefined winner.
  expect(winners).toEqual(new Set(['town', 'mafia']));
});
