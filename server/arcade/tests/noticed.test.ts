/*
 * Plays the same evening several times with a different secret each time, and expects one phone,
 * Ali's, to get exactly the same in all of them. `diary` stages a match, opens its sockets,
 * carries out the deeds and writes one page for each second of the clock. `comparable` takes times
 * and ids out of a page, since those differ from match to match anyway. The evenings run one after
 * another, because each moves the shared clock on.
 */
import { once } from 'node:events';
import { expect, test } from 'vitest';
import type { MafiaRole } from '@/android/arcade/social/mafia';
import { isSecret, type TableMove } from '@/android/arcade/table/room';
import { reactionTo } from '@/android/arcade/table/screen/reactions';
import { NEWS_PATH } from '@/core/news/frames';
import { clock, SECOND } from '../../base/clock';
import { DEMO_PASSWORD } from '../../demo/people';
import { switchFeature } from '../../settings/settings';
import { cookieOf } from '../../testing';
import { changeTable } from '../keeper';
import { STORYTELLER_SWITCH } from '../lobby';
import { cancel } from '../match';
import type { StagedTable } from '../staging';
import { NAMES, openClub } from './club';

const { ask, room, stage, calls, ids, server } = openClub();

/** What a phone hears on one of its sockets, up to the moment of asking. */
async function listen(url: string, cookie = '') {
  const socket = await server().socket(url, { cookie });
  let frames: unknown[] = [];
  socket.on('message', (data) => frames.push(JSON.parse(String(data))));
  return async () => {
    // Frames arrive in order, so once the pong is back, whatever the server sent ahead of it is
    // already in `frames`.
    socket.ping();
    await once(socket, 'pong');
    const heard = frames;
    // A fresh list makes each call return only what came since the call before.
    frames = [];
    return heard;
  };
}

/** Of another match the same is told at another time, and under other ids. */
function comparable(told: unknown, begin: number, known: string[]) {
  // Numbers this large are taken for clock times in milliseconds and become an offset: `begin +
  // 15000` turns into 15000. Small ones, such as a seat or a version, stay and are compared as
  // they are.
  const text = JSON.stringify(told, (_, value) =>
    typeof value === 'number' && value > begin - 1e9 ? value - begin : value,
  );
  // Ids become numbers in order of first appearance, the first being `id 0`. `known` is kept for
  // the whole match, so two pages that name the same id still agree, and a swapped id shows.
  return text.replace(/[\w-]{19,}|"code":"\w+"/g, (id) => {
    if (!known.includes(id)) known.push(id);
    return `id ${known.indexOf(id)}`;
  });
}

/**
 * One request by one player in the given second, counted from 1. Without a `path` it is a move at
 * the table.
 */
interface Deed {
  at: number;
  by: string;
  path?: string;
  body: TableMove | object;
}

/** All that Ali's phone gets, and does by itself, second by second until the phase is over or `LONGEST` has passed. */
const LONGEST = 30;
/**
 * `wanted.players` must include Ali, whose place in that list also finds his voice socket.
 */
async function diary(wanted: StagedTable, deeds: Deed[]) {
  const { id } = await stage({ ...wanted, botsPause: true });
  const account = { username: 'ali', password: DEMO_PASSWORD };
  const cookie = cookieOf(await calls.ali('POST /api/auth/sign-in/username', account));
  const news = await listen(NEWS_PATH, cookie);
  const voices = [];
  for (const name of wanted.players) {
    const { url, token } = (await ask(name, `POST /${id}/voice/token`, {})).body;
    voices.push(await listen(`${new URL(url).pathname}?token=${token}`));
  }
  const ali = wanted.players.indexOf('ali');
  // What came while the sockets were opening is thrown away, so that the first page begins with
  // the first second.
  for (const hear of [news, ...voices]) await hear();

  const begin = clock.now();
  const known: string[] = [];
  const pages: string[] = [];
  let before = await room('ali', `GET /${id}`);
  for (let second = 1; second <= LONGEST; second += 1) {
    for (const { at, by, path = 'action', body } of deeds) {
      if (at !== second) continue;
      const mine = await room(by, `GET /${id}`);
      // The version comes last in the body and is read just before, so a deed is never refused for
      // being out of date.
      const answer = await ask(by, `POST /${id}/${path}`, { ...body, version: mine.version });
      expect(answer.status, answer.body.error).toBe(200);
      // Friends sit in one room, and hear the phone of whoever has the secret.
      const after = await room(by, `GET /${id}`);
      // Not even the phone of the one who acts may react, or those sitting beside it would know.
      expect(reactionTo(after, mine, false)).toEqual({ turnBegan: false });
      // Changing the voice mode is no table move, so `isSecret` is asked about actions only.
      if (path === 'action') expect(isSecret(mine, body as TableMove)).toBe(true);
    }
    // Deeds come before the step of the clock: one with `at: 2` is done after one second has been
    // added, and shows on the second page.
    await clock.advance(SECOND);
    const seen = await room('ali', `GET /${id}`);
    const phone = { reaction: reactionTo(seen, before, false), heard: [await news(), await voices[ali]()] };
    const isOver = seen.state.phase !== before.state.phase;
    // What has come of it is for everybody to see.
    const answer = isOver ? { version: seen.version, phase: seen.state.phase } : seen;
    pages.push(comparable({ ...phone, answer }, begin, known));
    // The last page is written before leaving, so the number of pages also tells when the phase
    // ended. A night that a quick choice cut short would give a shorter diary.
    if (isOver) break;
    before = seen;
  }
  // Nothing of this match may be heard in the next.
  const { house } = server().app;
  await changeTable(house, id, (table) => cancel(house.store, table));
  return pages;
}

const ROLES: MafiaRole[] = ['citizen', 'citizen', 'mafia', 'mafia', 'doctor', 'detective', 'citizen'];

/** Badr, in the second seat, has taken the role of a bot. */
function mafiaWith(role: MafiaRole): StagedTable {
  const roles = [...ROLES];
  // The role changes places with the citizen in seat 1, so the numbers of each role stay the same.
  // For `mafia`, seat 3 becomes a citizen and seat 1 mafia; for `citizen`, seat 6 is overwritten
  // with what it was and nothing changes.
  roles[roles.lastIndexOf(role)] = 'citizen';
  roles[1] = role;
  const players = roles.map((each, seatIndex) => ({ seatIndex, role: each, alive: true }));
  return { game: 'mafia', players: ['ali', 'badr'], state: { players } };
}

/**
 * Seat 6 holds a citizen whichever role Badr has taken.
 */
const strike = { action: 'night_kill', targetSeat: 6 };
const save = { action: 'night_save', targetSeat: 3 };

const baloot: StagedTable = {
  game: 'baloot',
  players: NAMES.slice(0, 4),
  state: { phase: 'play', turnSeat: 2, mode: 'sun', currentTrick: [], tricks: [] },
};
const hide = { action: 'declare_projects', declare: false };
const amongTeam = (at: number, by: string): Deed => ({ at, by, path: 'voice/mode', body: { mode: 'team' } });
/**
 * These two talk as a team in both evenings, which leaves Badr's own switch as the only
 * difference.
 */
const others = [amongTeam(1, 'ali'), amongTeam(1, 'reem')];

const tower: StagedTable = { game: 'watertower', players: ['nour', ...NAMES.slice(0, 6)] };
const visit = (targetSeat: number): Deed => ({
  at: 2,
  by: 'nour',
  body: { action: 'st_voice_booth', targetSeat, enabled: true },
});

type Evening = [StagedTable, ...Deed[]];

// Each row names a secret and then its evenings; the first of them is the measure for the rest.
test.each<[secret: string, ...Evening[]]>([
  [
    'who has a role in Mafia, nor how fast they choose',
    [mafiaWith('citizen')],
    [mafiaWith('mafia')],
    [mafiaWith('mafia'), { at: 2, by: 'badr', body: strike }],
    [mafiaWith('doctor'), { at: 3, by: 'badr', body: save }, { at: 9, by: 'badr', body: save }],
  ],
  ['that somebody has a project to hide', [baloot], [baloot, { at: 2, by: 'badr', body: hide }]],
  ['with whom the other team talks', [baloot, ...others], [baloot, ...others, amongTeam(3, 'badr')]],
  ['whom the Storyteller visits by night', [tower, visit(1)], [tower, visit(4)]],
])('no phone tells %s', async (_, ...evenings) => {
  await switchFeature(server().app.house.store, STORYTELLER_SWITCH, true, ids.nour);
  const diaries = [];
  for (const [wanted, ...deeds] of evenings) diaries.push(await diary(wanted, deeds));
  // Comparing whole diaries checks the reactions, the frames heard, the room and the second of
  // each.
  for (const other of diaries) expect(other).toEqual(diaries[0]);
});
