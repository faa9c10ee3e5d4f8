/*
 * Checks from the outside what a player can learn about others in the two night games. The first
 * test lets each player act in turn through `anyMove` and compares the others' rooms before and
 * after. The second follows the voice rights of a player who forfeits during a match.
 */
import { expect, test } from 'vitest';
import { type ArcadeRoom, isNight, type TableState } from '@/android/arcade/table/room';
import { seeded } from '@/core/random';
import { NAMES, openClub } from './club';
import { anyMove } from './players';

const { ask, room, stage, record, waitAt } = openClub();
const players = NAMES.slice(0, 7);

test.each(['mafia', 'watertower'] as const)('in %s nobody can tell who acts by night', async (game) => {
  const { id } = await stage({ game, players, until: 'night', seed: 4 });
  const see = async (name: string): Promise<ArcadeRoom> => {
    const seen = await room(name, `GET /${id}`);
    // The server's time differs between any two readings, so it is dropped; everything else must
    // match.
    return JSON.parse(JSON.stringify(seen, (field, value) => (field === 'serverNowMs' ? undefined : value)));
  };
  const phase = async () => (await record(id)).match?.phase;
  const random = seeded(1);

  let acted = 0;
  for (const name of players) {
    const move = anyMove(await see(name), random);
    // Passes over those with nothing to do, and over everybody once the night has ended.
    if (!move || !isNight(game, await phase())) continue;
    const others = players.filter((other) => other !== name);
    const before = await Promise.all(others.map(see));
    const { version } = await see(name);
    // Nor by trying which versions the table has reached.
    expect((await ask(name, `POST /${id}/action`, { ...move, version: version + 1 })).status).toBe(409);
    const answer = await room(name, `POST /${id}/action`, { ...move, version });
    acted += 1;
    expect(await Promise.all(others.map(see))).toEqual(before);
    // The version moves on for the one who acted, while the comparison above holds the others to
    // their old one.
    expect(answer.version).toBe((await record(id)).movesFrom + 1);
  }
  // Without this the test would also pass if nobody had acted.
  expect(acted).toBeGreaterThan(1);
  // Nor by the moment at which the town wakes.
  expect(await phase()).toBe('night');
  await waitAt(id);
  expect(await phase()).not.toBe('night');
  const versions = (await Promise.all(players.map(see))).map(({ version }) => version);
  // By day all count the same version again, however many moves each made at night.
  expect(new Set(versions).size).toBe(1);
});

test('whoever is out of a Mafia match goes on hearing, but is heard no more until it ends', async () => {
  const { id, match } = await stage({ game: 'mafia', players });
  const voiceOf = async (name: string) => (await room(name, `GET /${id}`)).voice;
  const free = { voiceModMuted: false, onlyListens: false };
  expect(await voiceOf('badr')).toMatchObject(free);
  await room('badr', `POST /${id}/action`, { action: 'forfeit' });
  expect(await voiceOf('ali')).toMatchObject(free);
  expect(await voiceOf('badr')).toMatchObject({ voiceModMuted: true, onlyListens: true });
  // The match is still going on, so the silence above comes from the forfeit and not from an
  // ending.
  expect((match as TableState).phase).toBe('night');
});
