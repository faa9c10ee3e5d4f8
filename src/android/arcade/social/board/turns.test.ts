/*
 * Checks what a viewer may do on the boards of both games of secret roles. Each state is dealt
 * with a seeded shuffle, bent by hand to the case, then projected for one viewer before the turn
 * or roster function reads it, so projection and board are tested together.
 */
import { expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { createMafiaState, nightTargets } from '../mafia';
import { projectMafiaState } from '../mafiaView';
import { createInitialWaterTowerState } from '../waterTower';
import type { WaterTowerState } from '../waterTowerState';
import { projectWaterTowerState } from '../waterTowerView';
import { mafiaTurnOf } from './mafiaTurn';
import { afterPick, towerRoster, towerTurnOf } from './towerTurn';

const SEATS = [0, 1, 2, 3, 4, 5, 6];

test('at night all the living can pick the same players, and choose those whom the rules allow', () => {
  const dealt = createMafiaState(SEATS, 1000, 0, seeded(1));
  const dead = dealt.players.find(({ role }) => role === 'citizen')!;
  dead.alive = false;
  // The first living player counts as the Doctor's last choice, so the Doctor really has somebody
  // barred.
  const state = { ...dealt, doctorLastSavedSeat: dealt.players.find(({ alive }) => alive)!.seatIndex };
  const turnOf = (mySeat: number | null, phase = state.phase) =>
    mafiaTurnOf({ status: 'playing', mySeat, state: projectMafiaState({ ...state, phase }, mySeat) });
  const living = SEATS.filter((seat) => seat !== dead.seatIndex);
  for (const player of state.players) {
    const { nightAction, pickable, isBarred } = turnOf(player.seatIndex);
    expect(pickable).toEqual(player.alive ? living : []);
    const chosen = nightAction ? pickable.filter((seat) => !isBarred(seat)) : [];
    // The board's bars and the rules' list are written separately and must agree, order included.
    // A citizen has no night action and gets an empty list from both.
    expect(chosen).toEqual(nightTargets(state, player));
  }
  // The dead citizen picks nobody, the other six all the living, themselves included. Sorted,
  // since the shuffle decides which seat is dead.
  expect(SEATS.map((seat) => turnOf(seat, 'vote').pickable.length).sort()).toEqual([0, 6, 6, 6, 6, 6, 6]);
  expect(turnOf(null, 'vote').pickable).toEqual([]);
});

test('a third pick drops the oldest, and a second tap its own', () => {
  // With room for two the taps give [1], [1, 4], then [4, 6].
  const picks = [1, 4, 6].reduce<number[]>((held, seat) => afterPick(held, seat, 2), []);
  expect([picks, afterPick(picks, 4, 2), afterPick([1], 2, 1)]).toEqual([[4, 6], [6], [2]]);
});

test('who votes, and who picks', () => {
  const config = { pacing: 'live', storytellerMode: 'human', scriptId: 'standard' } as const;
  const state = createInitialWaterTowerState(SEATS, config, 0, seeded(1));
  state.players[0].alive = false;
  Object.assign(state.players[1], { alive: false, ghostVoteUsed: true });
  Object.assign(state.nomination, { nomineeSeat: 5, votes: { 2: false } });
  const viewers = [0, 1, 2, 3, -1, null];
  const turns = (phase: WaterTowerState['phase']) =>
    viewers.map((mySeat) =>
      towerTurnOf({ status: 'playing', mySeat, state: projectWaterTowerState({ ...state, phase }, mySeat) }),
    );
  // Seat 0 is dead with a ghost vote left, seat 1 has used it, and seat 2's stored false is a vote
  // already cast. Neither -1 nor null is a player.
  expect(turns('nomination_vote').map(({ mayVote }) => mayVote)).toEqual([
    true,
    false,
    false,
    true,
    false,
    false,
  ]);
  // By day the living cannot pick themselves, hence six; the Storyteller at -1 has all seven.
  expect(turns('day').map(({ pickable }) => pickable.length)).toEqual([0, 0, 6, 6, 7, 0]);
  expect(turns('night').map(({ pickable }) => pickable.length)).toEqual([0, 0, 7, 7, 7, 0]);
  expect(turns('dusk').map(({ pickable }) => pickable.length)).toEqual([0, 0, 0, 0, 7, 0]);
});

test('at the end all read in their language what weighed on whom', () => {
  const config = { pacing: 'live', storytellerMode: 'auto', scriptId: 'standard' } as const;
  const state = createInitialWaterTowerState(SEATS, config, 0, seeded(1));
  Object.assign(state, { phase: 'finished', redHerringSeat: 2 });
  const table = { status: 'finished', mySeat: 0, state: projectWaterTowerState(state, 0) } as const;
  // Seat 2 is alive and not the viewer, so nothing follows the token in its note.
  expect(towerRoster(table, ([en]) => en)[2].note).toMatch(/ · Red herring$/);
  expect(towerRoster(table, ([, ar]) => ar)[2].note).toMatch(/طُعم/);
});
