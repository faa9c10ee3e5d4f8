/*
 * Checks who may write and who may read on the channels of a table's chat, and whom a message
 * signals or rings. Most tests seat people with `stage`, write with `say`, and then learn from
 * `whoReads` which of the club's eight people get the text back, so that a text which reaches an
 * outsider shows too. `say` hands back the status and lets refusals through, while `act` fails the
 * test unless its request is granted. The tests share one server and its people: tables are
 * emptied before each test, but whatever is changed on a person has to be put back.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { MafiaState } from '@/android/arcade/social/mafia';
import { isEvil, type WaterTowerState } from '@/android/arcade/social/waterTowerState';
import type { TableChatMessage } from '@/android/arcade/table/room';
import { clock, MINUTE } from '../../base/clock';
import { anyOf, sql } from '../../base/sql';
import { signalNews } from '../../notifications/news';
import { switchFeature } from '../../settings/settings';
import { STORYTELLER_SWITCH } from '../lobby';
import type { Table } from '../table';
import { NAMES, openClub } from './club';

// The rest of the module stays real; only the signal becomes a spy, whose last call tells who was
// to hear of a message.
vi.mock(import('../../notifications/news'), async (original) => ({
  ...(await original()),
  signalNews: vi.fn(),
}));

const { ask, room, stage, ids, server } = openClub();

// The faked clock stands still by itself. This minute keeps the messages and nudges of one test
// apart from those of the next, which come from the same people.
beforeEach(() => clock.advance(MINUTE));

/**
 * A refusal does not fail the test here, so a call whose status nobody looks at may have been
 * refused unnoticed.
 */
const say = async ({ id }: Table, name: string, channel: string, body: string, more = {}) =>
  (await ask(name, `POST /${id}/messages`, { channel, body, ...more })).status;

/** Who of all the club's people can read this text, on whichever channel. */
async function whoReads({ id }: Table, text: string): Promise<string[]> {
  // A name counts once, on however many channels the text turns up. The set keeps the order of
  // `NAMES`, so results can be compared with lists in that order.
  const readers = new Set<string>();
  for (const name of NAMES) {
    for (const channel of ['town', 'evil', 'whisper', 'storyteller']) {
      // A refused request brings no `messages`, and then counts as a channel on which nothing can
      // be read.
      const { messages = [] } = (await ask(name, `GET /${id}/messages?channel=${channel}`)).body;
      if (messages.some(({ body }: TableChatMessage) => body === text)) readers.add(name);
    }
  }
  return [...readers];
}

const act = ({ id }: Table, name: string, action: string, more = {}) =>
  room(name, `POST /${id}/action`, { action, ...more });

test('players and invited spectators talk, in order and within limits; nobody else listens', async () => {
  const table = await stage({ game: 'ludo', players: ['ali', 'badr'], allowSpectators: true });
  // The spaces around the word are there to be trimmed: the answer below must hold "Hello" alone.
  await say(table, 'badr', 'town', ' Hello ');
  await say(table, 'reem', 'town', 'GG');
  expect((await ask('ali', `GET /${table.id}/messages?channel=town`)).body.messages).toMatchObject([
    { channel: 'town', body: 'Hello', senderSeat: 1, senderName: 'badr' },
    { body: 'GG', senderSeat: null, senderName: 'reem' },
  ]);
  // Everybody but Nour, who is the only one not befriended by Ali and so may not watch.
  expect(await whoReads(table, 'GG')).toEqual(NAMES.slice(0, -1));
  const audience = NAMES.slice(1, -1).map((name) => ids[name]);
  // Reem wrote last, so the signal goes to the two players and the other four friends, not to her.
  // Both lists are sorted because the order of the recipients does not matter.
  expect(vi.mocked(signalNews).mock.lastCall?.[2].toSorted()).toEqual(
    [ids.ali, ...audience.filter((id) => id !== ids.reem)].toSorted(),
  );
  expect(await say(table, 'nour', 'town', 'Hi')).toBe(403);
  expect(await say(table, 'ali', 'evil', 'Hi')).toBe(403);
  expect(await say(table, 'ali', 'town', 'x'.repeat(501))).toBe(400);
  // The clock does not move during the loop, so all thirty fall into one moment. Their answers are
  // not looked at: the test proves that the limit is reached by then, not its exact number.
  for (let sent = 0; sent < 30; sent += 1) await say(table, 'ali', 'town', 'Again');
  expect(await say(table, 'ali', 'town', 'Again')).toBe(429);
});

test('words stay with who said them, whoever sits there now', async () => {
  const table = await stage({ game: 'ludo', players: ['ali', 'badr', 'reem'], maxPlayers: 4, lobby: true });
  await say(table, 'badr', 'town', 'From badr');
  await say(table, 'reem', 'town', 'From reem');
  await ask('badr', `DELETE /${table.id}`);
  // Reem moves from seat 2 to the one Badr has just left. His message must lose its seat, or it
  // would now pass for hers, while her own follows her to seat 1.
  await room('reem', `POST /${table.id}/seat`, { action: 'move', seatIndex: 1 });
  const { messages } = (await ask('reem', `GET /${table.id}/messages`)).body;
  expect(messages).toMatchObject([
    { body: 'From badr', senderSeat: null },
    { body: 'From reem', senderSeat: 1 },
  ]);
});

test('two players of one name are told apart at the table and in its chat', async () => {
  const nameThem = (name: string | null) =>
    server().app.house.store.run(
      sql`UPDATE user SET displayName = ${name} WHERE id IN ${anyOf([ids.badr, ids.reem])}`,
    );
  await nameThem('Noor');
  const table = await room('ali', 'POST', { game: 'mafia' });
  await room('badr', `POST /${table.id}/join`);
  const { seats } = await room('reem', `POST /${table.id}/join`);
  // Badr came first and keeps the display name; Reem, who would be a second Noor, appears under
  // her username.
  expect(seats.map(({ name }) => name)).toEqual(['ali', 'Noor', 'reem']);
  for (const name of ['badr', 'reem']) await ask(name, `POST /${table.id}/messages`, { body: 'Me' });
  const { messages } = (await ask('ali', `GET /${table.id}/messages`)).body;
  expect(messages).toMatchObject([{ senderName: 'Noor' }, { senderName: 'reem' }]);
  // People outlive a test, so the shared name would otherwise show up in the tests that follow.
  await nameThem(null);
});

test("a player's nudge rings the player it names; a spectator's rings nobody", async () => {
  const table = await stage({ game: 'ludo', players: ['ali', 'badr'], allowSpectators: true });
  // Ali plays and Reem only watches. Both name seat 1, yet just one notification, from Ali, may
  // come of it.
  for (const name of ['ali', 'reem']) await say(table, name, 'town', '@badr — Play Fast', { nudgeSeat: 1 });
  // Seat 2 is a bot's. The message is accepted like any other, but there is no phone to ring.
  expect(await say(table, 'ali', 'town', '@Bot 1 😎', { nudgeSeat: 2 })).toBe(200);
  // The query has no condition, so it also shows that nobody else was notified. A notification
  // left behind by an earlier test would break it.
  expect(await server().app.house.store.all(sql`SELECT userId, actorId, link FROM notification`)).toEqual([
    { userId: ids.badr, actorId: ids.ali, link: `/arcade/room/${table.id}` },
  ]);
});

test('nobody rings the phone of a player who is out of the match', async () => {
  const names = ['ali', 'badr', 'reem', 'sara', 'nour'];
  const players = names.map((_, seatIndex) => ({
    seatIndex,
    role: seatIndex ? 'citizen' : 'mafia',
    alive: seatIndex !== 1,
  }));
  // The match is first played on to the day, and only then are these players laid over its state,
  // with Badr in seat 1 dead.
  const table = await stage({ game: 'mafia', players: names, until: 'day', state: { players } });
  for (const nudgeSeat of [1, 2]) await say(table, 'ali', 'town', 'Well?', { nudgeSeat });
  const rung = sql`SELECT userId FROM notification WHERE subject = ${table.id}`;
  expect(await server().app.house.store.all(rung)).toEqual([{ userId: ids.reem }]);
});

test('however often somebody is nudged, the phone rings once a minute, and the messages arrive', async () => {
  const table = await stage({ game: 'ludo', players: ['ali', 'badr', 'reem'] });
  const rings = async () =>
    (
      await server().app.house.store.all<{ id: string }>(
        sql`SELECT id FROM notification WHERE type = 'table_nudge' AND subject = ${table.id}`,
      )
    ).map(({ id }) => id);
  // Three nudges at one moment from two people: the limit holds for the one who is rung, not for
  // each sender.
  for (const name of ['ali', 'ali', 'reem'])
    await say(table, name, 'town', `@badr ${name}`, { nudgeSeat: 1 });
  const first = await rings();
  expect(first).toHaveLength(1);
  expect(await whoReads(table, '@badr reem')).toContain('badr');
  await clock.advance(MINUTE);
  await say(table, 'ali', 'town', '@badr again', { nudgeSeat: 1 });
  // Only a difference is asked for, so the new ring may stand beside the old one or replace it.
  expect(await rings()).not.toEqual(first);
});

test('the Mafia talk among themselves, and only a reader can report what they said', async () => {
  const table = await stage({ game: 'mafia', players: NAMES.slice(0, 7) });
  const { players } = table.match as MafiaState;
  // People are seated in the order of `NAMES`, so an index there is a seat too. The list may be
  // longer than the table, hence the `?.`.
  const mafia = NAMES.filter((_, seat) => players[seat]?.role === 'mafia');
  const citizen = NAMES.find((name) => !mafia.includes(name))!;
  const { message } = (
    await ask(mafia[0], `POST /${table.id}/messages`, { channel: 'evil', body: 'Tonight' })
  ).body;
  expect(await whoReads(table, 'Tonight')).toEqual(mafia);
  // Nobody else may even hear that something was said.
  expect(signalNews).toHaveBeenLastCalledWith(expect.anything(), 'talk', [ids[mafia[1]]]);
  expect(await say(table, citizen, 'evil', 'Let me in')).toBe(403);

  const report = { action: 'report_message', messageId: message.id, reason: 'inappropriate' };
  // The citizen tries first. That this report came to nothing shows in the single row below, which
  // names the Mafia member as reporter and keeps the words themselves.
  for (const name of [citizen, mafia[1]]) await ask(name, `POST /${table.id}/safety`, report);
  expect(
    await server().app.house.store.all(sql`SELECT reporterId, reportedId, words FROM tableReport`),
  ).toEqual([{ reporterId: ids[mafia[1]], reportedId: ids[mafia[0]], words: 'Tonight' }]);

  // Giving up puts the citizen out of the match, and with that ends their say in the town.
  await act(table, citizen, 'forfeit');
  expect(await say(table, citizen, 'town', 'It was Ali')).toBe(403);
});

test.each([
  [7, 200],
  [5, 403],
])('the evil of a town of %i share a channel only if they know each other', async (size, status) => {
  const table = await stage({ game: 'watertower', players: NAMES.slice(0, size) });
  const evil = (table.match as WaterTowerState).players
    .filter(isEvil)
    .map(({ seatIndex }) => NAMES[seatIndex]);
  // With seven players the evil may write to each other. With five the channel is refused, so the
  // text must reach nobody, not even its writer.
  expect(await say(table, evil[0], 'evil', 'Psst')).toBe(status);
  expect(await whoReads(table, 'Psst')).toEqual(status === 200 ? evil : []);
});

test('a whisper reaches the pair alone, is never sent elsewhere, and a day holds only a few', async () => {
  const table = await stage({ game: 'watertower', players: NAMES.slice(0, 5), until: 'day' });
  await act(table, 'ali', 'start_whisper', { targetSeat: 1 });
  // They have agreed on it, and both ask at once.
  await act(table, 'badr', 'start_whisper', { targetSeat: 0 });
  await say(table, 'ali', 'whisper', 'For Badr', { recipientSeat: 1 });
  expect(await whoReads(table, 'For Badr')).toEqual(['ali', 'badr']);

  await act(table, 'badr', 'leave_whisper');
  // Badr's leaving ended the whisper for both, so Ali has nobody to whisper to.
  expect(await say(table, 'ali', 'whisper', 'Late', { recipientSeat: 1 })).toBe(403);
  await act(table, 'reem', 'start_whisper', { targetSeat: 0 });
  // Ali is in a whisper again, but with Reem, while his message still names Badr's seat. It has to
  // be refused, or Reem would read what was meant for Badr.
  expect(await say(table, 'ali', 'whisper', 'Late', { recipientSeat: 1 })).toBe(409);
  // The earlier whisper is closed to its own pair as well, once it is over.
  expect([await whoReads(table, 'Late'), await whoReads(table, 'For Badr')]).toEqual([[], []]);

  // Six whispers use up Sara's day; `act` insists that each of them is still granted.
  for (let whisper = 0; whisper < 6; whisper += 1) {
    await act(table, 'sara', 'start_whisper', { targetSeat: 4 });
    await act(table, 'sara', 'leave_whisper');
  }
  const seventh = await ask('sara', `POST /${table.id}/action`, { action: 'claim_whisper', targetSeat: 4 });
  expect(seventh.body.error).toBe('You have whispered enough for today.');
  // The count is that of whoever starts: Hana may still open a whisper with the same Sara.
  await act(table, 'hana', 'start_whisper', { targetSeat: 3 });

  // Somebody nominates just as Hana leaves.
  const { version } = (await ask('hana', `GET /${table.id}`)).body.room;
  await act(table, 'ali', 'nominate', { targetSeat: 1 });
  // The version was read before the nomination and is out of date by now. Leaving must be granted
  // all the same, or Hana would be held in the whisper.
  await act(table, 'hana', 'leave_whisper', { version });
});

test('what a player and the Storyteller write stays between the two', async () => {
  // Has to come before the table is staged, for with the switch on Ali runs the game as
  // Storyteller instead of playing. The club empties the switches before the next test.
  await switchFeature(server().app.house.store, STORYTELLER_SWITCH, true, ids.ali);
  const table = await stage({ game: 'watertower', players: NAMES.slice(0, 6), until: 'day' });
  await say(table, 'reem', 'storyteller', 'Am I drunk?');
  expect(await whoReads(table, 'Am I drunk?')).toEqual(['ali', 'reem']);
  // Ali has named no recipient and has nobody in the booth yet, so there is no player whom the
  // words could go to.
  expect(await say(table, 'ali', 'storyteller', 'Who knows')).toBe(403);
  // Seat 1 is Reem's here, since Ali takes no player's seat. With her in the booth, the same words
  // find their reader.
  await act(table, 'ali', 'st_voice_booth', { targetSeat: 1, enabled: true });
  await say(table, 'ali', 'storyteller', 'Who knows');
  expect(await whoReads(table, 'Who knows')).toEqual(['ali', 'reem']);
});
