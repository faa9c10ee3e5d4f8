/*
 * Plays Water Tower matches through the public actions and deadlines and checks what comes out:
 * deaths, clues, votes, winners and what each viewer may see. Most tests build a position with
 * match, which deals a real game and then overwrites its roles and phase, and send actions through
 * play, which fails on the first refusal. Time is passed in as a number, so a deadline is reached
 * by calling advanceWaterTowerIfDue with a late enough moment. Seats count from 0 in the code but
 * from 1 in the texts, so seat 6 is told as "Seat 7".
 */
import { describe, expect, it } from 'vitest';
import { type Random, randomInt, seeded } from '@/core/random';
import { type Pair, sentence, withoutMarks } from '@/design/sentence';
import { eventLine } from '../table/room';
import { frozen } from '../testing/matches';
import {
  advanceWaterTowerIfDue,
  applyWaterTowerAction,
  createInitialWaterTowerState,
  type WaterTowerPayload,
} from './waterTower';
import { nightPrompt } from './waterTowerNight';
import { ROLE_IDS, WATER_TOWER_ROLES, type WaterTowerRoleId } from './waterTowerRoles';
import type { WaterTowerState } from './waterTowerState';
import { projectWaterTowerState } from './waterTowerView';

const live = { pacing: 'live', storytellerMode: 'auto', scriptId: 'classic' } as const;

/** A match with these roles by seat: the second night, unless told otherwise. */
function match(roles: WaterTowerRoleId[], changes: Partial<WaterTowerState> = {}): WaterTowerState {
  // The deal supplies a complete state, and the seed keeps whatever the tests do not overwrite the
  // same on each run.
  const dealt = createInitialWaterTowerState([...roles.keys()], live, 0, seeded(1));
  // The Deluded is made to believe it is the Empath, which the tests on views and on wrong clues
  // rely on. Clues from the dealt first night are emptied out.
  const players = dealt.players.map((player, i) => ({
    ...player,
    trueRole: roles[i],
    perceivedRole: roles[i] === 'deluded' ? ('empath' as const) : roles[i],
    nightInbox: [],
  }));
  // Wipes what dealing the first night may have left, so that nobody has answered yet.
  const night: Partial<WaterTowerState> = {
    phase: 'night',
    dayNumber: 2,
    phaseDeadlineAt: 60_000,
    nightActions: {},
    grimoireQueue: [],
  };
  // The changes are spread last, so a test can replace any of the defaults, the players included,
  // as killed does.
  return frozen({
    ...dealt,
    players,
    redHerringSeat: null,
    chronicle: [],
    publicLog: [],
    ...night,
    ...changes,
  });
}

/** Plays actions that must all be accepted. */
function play(
  state: WaterTowerState,
  ...actions: [seat: number, action: string, payload?: WaterTowerPayload][]
): WaterTowerState {
  return actions.reduce((current, [seat, action, payload]) => {
    // The moment 1000 lies before the default deadline of 60,000; an action at or past the
    // deadline would be refused.
    const { state: next, error } = applyWaterTowerAction(current, seat, action, payload, 1000, seeded(2));
    expect(error).toBeUndefined();
    return next;
  }, state);
}

/**
 * Builds one entry for play. With no targets, as in choose(3), it sends an empty list, which is a
 * valid answer for a role that is asked to pick nobody.
 */
const choose = (seat: number, ...targetSeats: number[]): [number, string, WaterTowerPayload] => [
  seat,
  'submit_night_action',
  { targetSeats },
];

const alive = (state: WaterTowerState) =>
  state.players.filter((player) => player.alive).map((player) => player.seatIndex);
const lastTold = (state: WaterTowerState, seat: number) => state.players[seat].nightInbox.at(-1)?.body;
/**
 * Sets the life of every player, not just the named ones: anybody left out is alive again. The
 * result is a partial state, to be handed to match as changes or spread.
 */
const killed = (state: WaterTowerState, ...seats: number[]) => ({
  players: state.players.map((player) => ({ ...player, alive: !seats.includes(player.seatIndex) })),
});

describe('a Water Tower match', () => {
  // Mixes real action names, some open only to the Storyteller, with "constructor", which each
  // plain object inherits and the table of actions must not find.
  const actions = [
    'submit_night_action',
    'ready_for_nominations',
    'nominate',
    'vote',
    'marksman_shot',
    'start_whisper',
    'leave_whisper',
    'approve_night_item',
    'override_night_item',
    'set_reminder_token',
    'break_dawn',
    'advance_phase',
    'st_voice_booth',
    'constructor',
  ];

  /** Somebody tries something: often what is asked for, sometimes nonsense. */
  function anyAction(state: WaterTowerState, random: Random): [number, string, WaterTowerPayload] {
    // Runs from -1, the Storyteller's seat, to the last player: with five players, from -1 to 4.
    const seat = randomInt(state.players.length + 1, random) - 1;
    const prompt = state.players[seat] && nightPrompt(state, state.players[seat]);
    // Seven times in ten a player who is asked gives an answer that fits, so that nights get
    // settled by choices and not only by deadlines.
    if (prompt && random() < 0.7) return choose(seat, ...prompt.eligibleSeats.slice(0, prompt.targetCount));
    const targetSeat = randomInt(state.players.length, random);
    // One payload serves every action; each reads the fields it knows and ignores the others.
    const payload = { targetSeat, vote: random() < 0.6, text: 'Nothing', token: 'odd' };
    return [seat, actions[randomInt(actions.length, random)], payload];
  }

  // The player count is also the seed, so a failing run can be repeated exactly.
  it.each([5, 6, 7, 8, 9, 10])('of %i players ends, whoever does what', (count) => {
    for (const storytellerMode of ['auto', 'human']) {
      const random = seeded(count);
      const seats = Array.from({ length: count }, (_, seat) => seat);
      let now = 0;
      let state = createInitialWaterTowerState(seats, { ...live, storytellerMode }, now, random);
      for (let steps = 0; state.phase !== 'finished'; steps += 1) {
        // Turns a match that never ends into a failure instead of a hanging test.
        expect(steps).toBeLessThan(10_000);
        now += 6000;
        frozen(state);
        const [seat, action, payload] = anyAction(state, random);
        const answer = applyWaterTowerAction(state, seat, action, payload, now, random);
        // A refusal must hand back the very same object, not an equal copy.
        if (answer.error) expect(answer.state).toBe(state);
        // Measured on the answered state, because the action itself may have opened a phase with a
        // new deadline.
        const due = answer.state.phaseDeadlineAt !== null && now >= answer.state.phaseDeadlineAt;
        state = advanceWaterTowerIfDue(answer.state, now, random);
        // A step that is due is made, and the next one has its own time.
        if (due) expect(state.turnCount).toBeGreaterThan(answer.state.turnCount);
      }
      expect(state.winnerReason).toBeTruthy();
    }
  });

  // Changes every secret around a viewer and expects an identical view, so a leak shows up even in
  // a field that nobody thought to check.
  it('shows a good player nothing that depends on what the others are', () => {
    const roles: WaterTowerRoleId[] = [
      'seer',
      'oracle',
      'warden',
      'deluded',
      'martyr',
      'heir',
      'saboteur',
      'phantom',
    ];
    const state = play(match(roles), choose(1, 2, 7), choose(6, 0), choose(7, 1));
    // Seats 0 to 4 are the good players. With them go a spectator and the Storyteller's seat,
    // which earns no extra sight in a match run automatically. The evil seats 5 to 7 are left out,
    // as they are told of one another.
    for (const viewer of [0, 1, 2, 3, 4, null, -1]) {
      const turned = structuredClone(state);
      for (const player of turned.players) {
        if (player.seatIndex === viewer) continue;
        // Moves each role five places along the list, wrapping round at its end.
        const role = ROLE_IDS[(ROLE_IDS.indexOf(player.trueRole) + 5) % ROLE_IDS.length];
        Object.assign(player, {
          trueRole: role,
          perceivedRole: role,
          reminderTokens: ['x'],
          usedDayAbility: true,
        });
        player.nightInbox.push({ id: 'x', nightNumber: 1, title: 'x', body: 'x', at: 1 });
        // Turns round who has answered: seats 1, 6 and 7 lose their choice, and the others gain
        // one.
        if (turned.nightActions[player.seatIndex]) delete turned.nightActions[player.seatIndex];
        else turned.nightActions[player.seatIndex] = [0];
      }
      Object.assign(turned, { redHerringSeat: 3, poisonedSeat: 2, protectedSeat: 1, demonBluffs: ['seer'] });
      turned.chronicle.push({ id: 'x', phase: 'night', dayNumber: 2, at: 1, seatIndex: 6, text: 'x' });
      expect(projectWaterTowerState(turned, viewer)).toEqual(projectWaterTowerState(state, viewer));
    }
    // The Deluded sees the role it believes in, never its true one.
    expect(projectWaterTowerState(state, 3).myRole).toMatchObject({ id: 'empath', team: 'good' });
    expect(projectWaterTowerState(state, 1).players[1].hasSubmittedNight).toBe(true);
    expect(projectWaterTowerState(state, 3).evilInfo).toBeNull();
    // All three evil players know the team, but the bluffs go to the Phantom alone and the
    // Saboteur gets an empty list.
    expect(projectWaterTowerState(state, 6).evilInfo).toMatchObject({
      evilTeam: [{ seatIndex: 5 }, { seatIndex: 6 }, { seatIndex: 7 }],
      bluffs: [],
    });
    expect(projectWaterTowerState(state, 7).evilInfo?.bluffs).toEqual(
      state.demonBluffs.map((id) => WATER_TOWER_ROLES[id].name),
    );
    expect(projectWaterTowerState({ ...state, phase: 'finished' }, null).grimoire).toHaveLength(8);
  });
});

describe('the night', () => {
  const town: WaterTowerRoleId[] = [
    'watchman',
    'warden',
    'oracle',
    'empath',
    'marksman',
    'saboteur',
    'phantom',
  ];

  it('asks the Watchman last, and only as the victim', () => {
    // Everybody but the Warden has answered, and the Phantom attacks the Watchman in seat 0.
    const others = play(match(town), choose(2, 3, 6), choose(3), choose(5, 4), choose(6, 0));
    // Not asked yet: the Warden might still protect the Watchman, who would then be no victim.
    expect(nightPrompt(others, others.players[0])).toBeNull();
    // The Warden guards seat 4, so the attack on seat 0 stands and the night waits for one more
    // answer.
    const asked = play(others, choose(1, 4));
    expect(asked.phase).toBe('night');
    expect(nightPrompt(asked, asked.players[0])).toMatchObject({ kind: 'pick_one', canPickSelf: true });
    const dawn = play(asked, choose(0, 6));
    expect([dawn.phase, alive(dawn)]).toEqual(['dawn', [1, 2, 3, 4, 5, 6]]);
    expect(lastTold(dawn, 0)).toBe('Seat 7 is the Phantom.');
    // The Oracle chose seats 3 and 6, and 6 is the Phantom. The Empath in seat 3 sits between 2
    // and 4, who are both good.
    expect(lastTold(dawn, 2)).toBe('At least one registers as the Demon.');
    expect(lastTold(dawn, 3)).toBe('0 of your living neighbors are Evil.');
    expect(dawn.publicLog.map(({ text }) => text)).toEqual(['Seat 1 died.']);
  });

  // The numbers are the seats poisoned, guarded and attacked, then whether the attacked one lives.
  // Seat 1 is the Warden and seat 6 the Phantom.
  it.each([
    ['the Warden protects the victim', 4, 3, 3, true],
    ['a poisoned Warden protects nobody', 1, 3, 3, false],
    ['a poisoned Phantom kills nobody', 6, 4, 3, true],
  ])('%s', (_, poisoned, guarded, attacked, survives) => {
    // The attack never falls on the Watchman in seat 0, so these five answers are enough to bring
    // dawn.
    const answers = [
      choose(2, 3, 4),
      choose(3),
      choose(5, poisoned),
      choose(1, guarded),
      choose(6, attacked),
    ];
    const dawn = play(match(town), ...answers);
    expect(dawn.phase).toBe('dawn');
    expect(alive(dawn).includes(attacked)).toBe(survives);
  });

  it('tells the poisoned and the Deluded what is wrong', () => {
    const roles: WaterTowerRoleId[] = ['witness', 'deluded', 'oracle', 'scout', 'saboteur', 'phantom'];
    // The Phantom in seat 5 gives no answer here, and dawn still comes: on the first night it is
    // not asked for a victim.
    const dawnAfter = (poisoned: number) =>
      play(
        match(roles, { dayNumber: 1 }),
        choose(0),
        choose(1),
        choose(2, 0, 5),
        choose(3),
        choose(4, poisoned),
      );
    const dawn = dawnAfter(2);
    // The poisoned Oracle chose the Phantom and is told neither is the Demon. The Deluded has two
    // good neighbors, yet hears of one Evil. The Witness and the Scout are told the truth.
    expect(dawn.players.map((player) => player.nightInbox[0]?.body)).toEqual([
      'Seat 2 or Seat 3 is the Oracle.',
      '1 of your living neighbors are Evil.',
      'Neither registers as the Demon.',
      'Seat 1 or Seat 5 is the Saboteur.',
      undefined,
      undefined,
    ]);
    // There is no Heir in this match, and the Scout sits in seat 4 by the count of the texts: both
    // clues are false.
    expect(lastTold(dawnAfter(3), 3)).toBe('Seat 1 or Seat 2 is the Heir.');
    expect(lastTold(dawnAfter(0), 0)).toBe('Seat 2 or Seat 5 is the Scout.');

    const inArabic = (told: Pair) => withoutMarks(sentence(eventLine({ text: '', told }), true));
    // Players without a clue drop out, leaving four lines for six players. They must carry the
    // same seats and numbers as the English ones.
    expect(dawn.players.flatMap(({ nightInbox: [clue] }) => (clue ? inArabic(clue.told!) : []))).toEqual([
      'واحد منهم هو الـOracle: المقعد 2 أو المقعد 3.',
      'الأشرار من جيرانك الأحياء: 1.',
      'ولا واحد منهم يبان إنه الشيطان.',
      'واحد منهم هو الـSaboteur: المقعد 1 أو المقعد 5.',
    ]);
  });

  it('draws missing answers when its time is up, and never an evil victim', () => {
    // Many seeds, because a single lucky draw would prove little. Seat 5 is the Saboteur and seat
    // 6 the Phantom itself.
    for (let seed = 1; seed < 30; seed += 1) {
      const dawn = advanceWaterTowerIfDue(match(town), 60_000, seeded(seed));
      expect(dawn.phase).toBe('dawn');
      expect([0, 1, 2, 3, 4]).toContain(dawn.nightActions[6][0]);
    }
  });

  it('goes on to an end where only evil players live, and none of them chooses', () => {
    const state = match(['seer', 'saboteur', 'heir', 'phantom', 'empath', 'martyr']);
    const random = seeded(1);
    // Leaves seats 1, 2 and 3, all evil, so there is no good victim to draw for the Phantom.
    let town: WaterTowerState = { ...state, ...killed(state, 0, 4, 5) };
    for (let steps = 0; steps < 50; steps += 1) {
      // Each step jumps straight to the current deadline. Once the match is finished, further
      // steps no longer move it.
      town = advanceWaterTowerIfDue(town, town.phaseDeadlineAt ?? 0, random);
    }
    expect(town.winnerTeam).toBe('evil');
  });

  it('is reviewed by a human Storyteller, who may move the attack', () => {
    const state = match(town, { storytellerMode: 'human', poisonedSeat: 2 });
    const review = play(state, choose(2, 3, 6), choose(3), choose(5, 4), choose(1, 3), choose(6, 2));
    expect(review.phase).toBe('night_review');
    const marked = projectWaterTowerState(review, -1).grimoire?.filter(({ tokens }) =>
      tokens.includes('poisoned'),
    );
    // The poison has moved from seat 2, where the night began with it, to the Saboteur's new
    // choice in seat 4.
    expect(marked).toMatchObject([{ seatIndex: 4 }]);
    expect(applyWaterTowerAction(review, 6, 'break_dawn', {}, 1000).error).toBe(
      'Dawn can only break after night review.',
    );
    // Moves the attack from seat 2 to seat 3, whom the Warden guards, and nobody dies. The spaces
    // around the text are trimmed away.
    const resolution = { text: ' Missed. ', targetSeat: 3 };
    const moved = play(review, [-1, 'override_night_item', { itemId: 'night-2-6', resolution }]);
    expect(projectWaterTowerState(moved, -1).grimoireQueue?.at(-1)).toMatchObject({
      overrideText: 'Missed.',
    });
    const dawn = play(moved, [-1, 'break_dawn']);
    expect(dawn.publicLog.at(-1)?.text).toBe('Dawn broke. No one died overnight.');
  });
});

describe('the Demon’s succession', () => {
  const roles: WaterTowerRoleId[] = ['empath', 'marksman', 'seer', 'heir', 'phantom', 'scout', 'martyr'];
  const dusk = (state: WaterTowerState) => advanceWaterTowerIfDue(state, state.phaseDeadlineAt as number);
  // Puts a seat on the block directly, without playing a nomination, so that the end of the day
  // executes it.
  const condemned = (seat: number, changes: Partial<WaterTowerState> = {}) => {
    const state = match(roles, { phase: 'day', ...changes });
    return { ...state, nomination: { ...state.nomination, onTheBlockSeat: seat, onTheBlockVotes: 4 } };
  };
  // Seats 1, 3, 4 and 6 live: the Marksman, the Heir, the Phantom and the Martyr.
  const four = killed(match(roles), 0, 2, 5);

  it('passes to the Heir by day while five live', () => {
    const state = dusk(condemned(4));
    expect(state).toMatchObject({ phase: 'dusk', executedSeat: 4 });
    expect(state.players[3]).toMatchObject({ trueRole: 'phantom', perceivedRole: 'phantom' });
    // The bluffs, kept from other evil players, come with the new role.
    expect(projectWaterTowerState(state, 3).evilInfo?.bluffs.length).toBeGreaterThan(0);
  });

  // A winner of null means that the match goes on.
  it.each([
    ['to nobody while the Heir is poisoned', condemned(4, { poisonedSeat: 3 }), 'good'],
    ['to nobody by day with four alive', condemned(4, four), 'good'],
    ['is not needed when the Martyr is executed', condemned(6), 'evil'],
    ['and a poisoned Martyr is a death like any other', condemned(6, { poisonedSeat: 6 }), null],
  ])('%s', (_, state, winner) => {
    expect(dusk(state).winnerTeam).toBe(winner);
  });

  it('passes to any Minion when the Demon dies by its own hand at night', () => {
    // Four alive were too few for the Heir by day, but not at night. The Phantom is the only one
    // asked, so its choice brings dawn at once.
    const suicide = play(match(roles, four), choose(4, 4));
    expect(suicide).toMatchObject({ phase: 'dawn', winnerTeam: null });
    expect(suicide.players[3].trueRole).toBe('phantom');
    // With three alive the same choice leaves two, and the count of the living decides the match.
    const three = play(match(roles, killed(match(roles), 0, 2, 5, 6)), choose(4, 4));
    expect(three).toMatchObject({
      winnerTeam: 'evil',
      winnerReason: 'Only two players remain alive. Evil wins.',
    });
  });

  it('can follow the Marksman’s shot, which works once', () => {
    const shot = play(match(roles, { phase: 'day' }), [1, 'marksman_shot', { targetSeat: 4 }]);
    expect([alive(shot).includes(4), shot.players[3].trueRole]).toEqual([false, 'phantom']);
    // Uses the action's second name, so both names must share the one shot.
    expect(applyWaterTowerAction(shot, 1, 'use_day_ability', { targetSeat: 3 }, 1000).error).toBe(
      'The Marksman ability is unavailable.',
    );
  });
});

describe('the day', () => {
  const roles: WaterTowerRoleId[] = ['empath', 'marksman', 'seer', 'heir', 'phantom', 'scout'];
  // Both deadlines are set, as when a day begins: a closed vote takes the phase deadline back from
  // the day's.
  const start = match(roles, { phase: 'day', phaseDeadlineAt: 50_000, dayDeadlineAt: 50_000 });
  // One vote for each seat, yes for those listed and no for the rest. With everybody alive the
  // last one closes the vote.
  const votes = (...yes: number[]) =>
    roles.map((_, seat): [number, string, WaterTowerPayload] => [
      seat,
      'cast_vote',
      { vote: yes.includes(seat) },
    ]);

  it('puts the most wanted on the block; a tie clears it', () => {
    // Three of six living is exactly half, which is enough.
    const first = play(start, [0, 'nominate', { targetSeat: 4 }], ...votes(0, 1, 2));
    expect(first).toMatchObject({ phase: 'day', phaseDeadlineAt: 50_000, nomination: { onTheBlockSeat: 4 } });
    // A second three ties the first. The block empties, but the count stays as the mark to beat.
    const tied = play(first, [1, 'nominate', { targetSeat: 3 }], ...votes(3, 4, 5));
    expect(tied.nomination).toMatchObject({ onTheBlockSeat: null, onTheBlockVotes: 3 });
    expect(projectWaterTowerState(tied, null).nomination).toMatchObject({
      nomineeSeat: -1,
      onTheBlockVotes: 3,
    });
    expect(applyWaterTowerAction(tied, 0, 'nominate', { targetSeat: 5 }, 1000).error).toBe(
      'That nomination is unavailable.',
    );
  });

  it('lets the dead vote yes once', () => {
    const state = match(roles, { ...start, ...killed(start, 5) });
    const once = play(state, [0, 'nominate', { targetSeat: 4 }], ...votes(5));
    expect(once.players[5].ghostVoteUsed).toBe(true);
    const again = play(once, [1, 'nominate', { targetSeat: 3 }]);
    expect(applyWaterTowerAction(again, 5, 'vote', { yes: true }, 1000).error).toBe(
      'Your vote is unavailable.',
    );
    // Seat 5 is cut off because its only yes is spent; the vote closes without waiting for it.
    expect(play(again, ...votes(0).slice(0, 5)).phase).toBe('day');
  });

  it('ends with a vote that outlasts it', () => {
    // Nominated at 1000, just before the day ends at 2000; the vote then runs on its own time.
    const vote = play({ ...start, dayDeadlineAt: 2000 }, [0, 'nominate', { targetSeat: 4 }]);
    expect(applyWaterTowerAction(vote, 0, 'vote', { vote: true }, 61_000).error).toBe(
      'The phase has expired.',
    );
    // One call closes the vote and goes straight on to dusk, as the day it would return to is
    // already over.
    const ended = advanceWaterTowerIfDue(vote, 61_000);
    expect(ended).toMatchObject({ phase: 'dusk', executedSeat: null });
  });
});
