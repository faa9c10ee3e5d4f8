/*
 * Tests table voice over real sockets against a listening server. `grantFor` asks for a token,
 * `dial` spends it on a socket and gathers what the server says, and `hears` waits until the
 * member list reads as expected. Most tests then change something over HTTP, such as a team, a
 * block or a mute, and watch the open sockets follow. Member lists keep the order in which people
 * entered, so the order of the `enter` calls matters.
 */
import { createHmac } from 'node:crypto';
import { once } from 'node:events';
import { expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { BEAT_MS, type FromServer } from '@/platform/voice/signals';
import { clock, MINUTE } from '../../base/clock';
import { sql } from '../../base/sql';
import { DEMO_PASSWORD } from '../../demo/people';
import { switchFeature } from '../../settings/settings';
import { STORYTELLER_SWITCH } from '../lobby';
import { iceServersFor } from '../voice/iceServers';
import { openClub } from './club';

const club = openClub();
/**
 * The server starts listening at the first `dial`, on a free port that the system picks, and later
 * calls use the same address.
 */
let origin: string | undefined;

const grantFor = async (name: string, id: string) =>
  (await club.ask(name, `POST /${id}/voice/token`, {})).body;

/**
 * Resolves when the first member list has come or the socket has closed, so a refused grant also
 * returns and can be asked for its `closed` code.
 */
async function dial({ url, token }: { url: string; token: string }, autoPong = true) {
  origin ??= await club.server().app.listen({ host: '127.0.0.1', port: 0 });
  const socket = new WebSocket(`${origin}${new URL(url).pathname}?token=${token}`, { autoPong });
  const heard: FromServer[] = [];
  socket.on('message', (data) => heard.push(JSON.parse(String(data))));
  // Listening for the close starts before the wait below; a refusal during that wait would
  // otherwise be missed.
  const closed = once(socket, 'close').then(([code]) => code);
  // Only the newest list counts, and before the first there are no members.
  const members = () => heard.findLast((told) => told.t === 'members')?.members ?? [];
  await vi.waitUntil(() => members().length > 0 || socket.readyState === socket.CLOSED, 60_000);
  return {
    closed,
    members,
    signals: () => heard.filter(({ t }) => t === 'signal'),
    say: (message: object) => socket.send(JSON.stringify(message)),
    // Polls until names and order match exactly, the caller included, so somebody too many fails
    // as surely as somebody missing.
    hears: (...names: string[]) =>
      expect.poll(() => members().map(({ name }) => name.toLowerCase())).toEqual(names),
  };
}

const enter = async (name: string, id: string) => dial(await grantFor(name, id));

test('a grant is for a seated player, for one use, and soon runs out', async () => {
  const { id } = await club.stage({ game: 'dots', maxPlayers: 3, players: ['ali', 'badr'], lobby: true });
  expect((await club.ask('reem', `POST /${id}/voice/token`, {})).status).toBe(403);
  expect((await club.room('reem', `GET /${id}`)).voice).toBeUndefined();

  const grant = await grantFor('ali', id);
  expect(grant.roomName).toBe((await club.room('ali', `GET /${id}`)).voice?.roomName);
  await (await dial(grant)).hears('ali');
  // The same token a second time: the first `dial` has used it up.
  expect(await (await dial(grant)).closed).toBe(4401);

  const old = await grantFor('badr', id);
  // The clock is moved instead of waited for, and the grant is too old without ever having been
  // used.
  await clock.advance(MINUTE);
  expect(await (await dial(old)).closed).toBe(4401);

  const badr = await enter('badr', id);
  // This grant is fresh and unused, but Badr leaves the table before spending it. Leaving also
  // ends the line he had open.
  const kept = await grantFor('badr', id);
  await club.ask('badr', `DELETE /${id}`);
  await badr.closed;
  expect(await (await dial(kept)).closed).toBe(4401);
});

test('signals stay in their voice room; a team is apart at once, and so is somebody blocked', async () => {
  const { id } = await club.stage({ game: 'whist', players: ['ali', 'badr', 'reem'], lobby: true });
  const [ali, badr, reem] = [await enter('ali', id), await enter('badr', id), await enter('reem', id)];
  const turnToTeam = (name: string) => club.ask(name, `POST /${id}/voice/mode`, { mode: 'team' });
  await turnToTeam('ali');
  await ali.hears('ali', 'reem');
  await badr.hears('badr', 'reem');
  // Reem has not turned to the team yet, so she is still with both sides: Ali hears her as a
  // partner, and Badr as one of the table.
  await reem.hears('ali', 'badr', 'reem');
  await turnToTeam('reem');
  await ali.hears('ali', 'reem');
  // Now that both partners have turned to their team, Badr is left with himself.
  await badr.hears('badr');

  // Ali's list reads Ali, Reem, so the first identity is where the signals go and the second is
  // whose name they should carry.
  const [{ identity: to }, { identity: from }] = ali.members();
  const signal = { type: 'offer', sdp: 'v=0' };
  // Ali is no longer around Badr, so this signal is dropped without an answer, even though the
  // identity is right.
  badr.say({ t: 'signal', to, signal });
  // `on` must be a boolean, so this message breaks the line with 1008. Messages are handled in
  // order, so that close also proves that the signal before it has been dealt with.
  badr.say({ t: 'speaking', on: 'loudly' });
  expect(await badr.closed).toBe(1008);
  // The sender's own `from` is ignored and the server puts in the identity it knows. The exact
  // list below also shows that nothing from Badr came through.
  reem.say({ t: 'signal', to, from: 'somebody else', signal });
  await expect.poll(ali.signals).toEqual([{ t: 'signal', from, signal }]);

  await club.ask('ali', `POST /${id}/safety`, { action: 'block', targetUserId: club.ids.reem });
  await reem.hears('reem');
  // A new line starts with the block already in force, and it takes the place of Ali's old one,
  // which closes.
  await (await enter('ali', id)).hears('ali');
  await ali.closed;
});

test('whoever joins the voice of another table is no longer heard at the one before', async () => {
  const stage = () => club.stage({ game: 'dots', players: ['ali', 'badr'], lobby: true });
  const [before, { id }] = [await stage(), await stage()];
  const badr = await enter('badr', before.id);
  const ali = await enter('ali', before.id);
  await badr.hears('badr', 'ali');
  // A person has one voice at a time, so entering the second table closes the line at the first.
  await (await enter('ali', id)).hears('ali');
  await ali.closed;
  await badr.hears('badr');
});

test('a block from a profile or a chat also holds at the table', async () => {
  const { id } = await club.stage({ game: 'whist', players: ['ali', 'badr', 'reem'], lobby: true });
  const [ali, badr, reem] = [await enter('ali', id), await enter('badr', id), await enter('reem', id)];
  await ali.hears('ali', 'badr', 'reem');
  await club.calls.ali('POST /api/mobile/profiles/badr', { action: 'block' });
  await badr.hears('badr', 'reem');
  // The block parts only these two; Reem is still heard by both.
  await ali.hears('ali', 'reem');
  // Opening the direct chat yields the thread id, through which the second block is made.
  const { body } = await club.calls.ali('POST /api/mobile/messages/direct', { userId: club.ids.reem });
  await club.calls.ali(`POST /api/mobile/messages/${body.threadId}`, { action: 'block' });
  await reem.hears('badr', 'reem');
  await ali.hears('ali');
});

test('only a moderator mutes, and a muted player is no speaker', async () => {
  const { id } = await club.stage({ game: 'chess', players: ['ali', 'badr'], lobby: true });
  const [ali, badr] = [await enter('ali', id), await enter('badr', id)];
  badr.say({ t: 'speaking', on: true });
  // Badr entered second, so he is at index 1 of what Ali sees.
  await expect.poll(() => ali.members()[1]?.speaking).toBe(true);

  const mute = (name: string) =>
    club.ask(name, `POST /${id}/voice/mute`, { userId: club.ids.badr, muted: true });
  expect((await mute('ali')).status).toBe(403);
  // The right is written straight into the store, and the next request by Nour finds it there.
  await club.server().app.house.store.run(sql`UPDATE user SET isAdmin = 1 WHERE id = ${club.ids.nour}`);
  await mute('nour');
  // Badr never said that he had stopped: `speaking` reads false because a muted caller is not
  // shown as speaking.
  await expect.poll(() => ali.members()[1]).toMatchObject({ muted: true, speaking: false });
  expect((await club.room('badr', `GET /${id}`)).voice?.voiceModMuted).toBe(true);
});

test('the town hears nobody who comes out of the booth before they have unmuted', async () => {
  await switchFeature(club.server().app.house.store, STORYTELLER_SWITCH, true, club.ids.ali);
  const players = ['ali', 'badr', 'reem', 'sara', 'hana', 'zaid'];
  const { id } = await club.stage({ game: 'watertower', players });
  // Ali's line is not looked at, but he must be in the call: those leaving the booth are hushed
  // only if everybody who was in it had joined.
  const [, badr, reem] = [await enter('ali', id), await enter('badr', id), await enter('reem', id)];
  const tell = (move: object) => club.room('ali', `POST /${id}/action`, move);
  // Seat 0 is Badr's here, as the next line shows: he and Ali are then alone with each other.
  await tell({ action: 'st_voice_booth', targetSeat: 0, enabled: true });
  await badr.hears('ali', 'badr');
  // By night nobody can tell who else is missing.
  await reem.hears('reem');

  // The next phase ends the booth and brings all three together again.
  await tell({ action: 'advance_phase' });
  const silent = () => reem.members().flatMap(({ name, muted }) => (muted ? name : []));
  await reem.hears('ali', 'badr', 'reem');
  expect(silent()).toEqual(['ali', 'badr']);
  // Being hushed is kept apart from a moderator's mute, so Badr can lift it himself by unmuting.
  expect((await club.room('badr', `GET /${id}`)).voice).toMatchObject({ hushed: true, voiceModMuted: false });
  await club.ask('badr', `POST /${id}/voice/mode`, { micMuted: false });
  // Each lifts only their own silence, so Ali stays muted.
  await expect.poll(silent).toEqual(['ali']);
});

test('a line that answers no ping is ended', async () => {
  const { id } = await club.stage({ game: 'chess', players: ['ali'], lobby: true });
  // With `autoPong` off this client leaves every ping unanswered.
  const silent = await dial(await grantFor('ali', id), false);
  await clock.advance(BEAT_MS);
  // Two beats are needed: the first sends the ping, the second finds no answer and cuts the line.
  // It ends without a closing frame, which the client reports as 1006.
  await clock.advance(BEAT_MS);
  expect(await silent.closed).toBe(1006);
});

test('whoever has signed out neither hears nor says anything more', async () => {
  const { id } = await club.stage({ game: 'chess', players: ['ali', 'zaid'], lobby: true });
  const [ali, zaid] = [await enter('ali', id), await enter('zaid', id)];
  await ali.hears('ali', 'zaid');
  await club.calls.zaid('POST /api/auth/sign-out', {});
  // The sign-in is looked at again on each beat, so the line lasts until the next one and not
  // longer.
  await clock.advance(BEAT_MS);
  expect(await zaid.closed).toBe(1006);
  await ali.hears('ali');
  // Signs Zaid in again, so that later calls in his name are not refused.
  await club.calls.zaid('POST /api/auth/sign-in/username', { username: 'zaid', password: DEMO_PASSWORD });
});

test('the relay gets a password that ends, never its secret', () => {
  // The lists are split at commas and the spaces around each address are trimmed.
  const [stun, turn] = iceServersFor('ali', {
    stunUrls: 'stun:a, stun:b',
    turnUrls: 'turn:c',
    turnSecret: 's',
  });
  expect(stun).toEqual({ urls: ['stun:a', 'stun:b'] });
  // The user name begins with its end in Unix seconds. `parseInt` reads as far as the digits go,
  // and the factor of 1000 makes it comparable with the clock's milliseconds.
  expect(Number.parseInt(turn.username!, 10) * 1000).toBeGreaterThan(clock.now());
  // The password is an HMAC of the user name, so a relay holding the same secret can work it out
  // itself, and the secret is not sent to the phone.
  expect(turn.credential).toBe(createHmac('sha1', 's').update(turn.username!).digest('base64'));
  expect(iceServersFor('ali')).toEqual([]);
});
