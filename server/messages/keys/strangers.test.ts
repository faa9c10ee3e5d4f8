// Somebody who has the password, or a phone that was lost, against the one whose account it is.
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { base64 } from '@/core/bytes';
import { NEWS_PATH } from '@/core/news/frames';
import { devicePass, identityOf, newSecret, publicKeyOf, sealFor, vouchFor } from '@/messages/engine/keys';
import { DEVICE_HEADER, KEYS_PATH, type OwnKeys } from '@/messages/engine/protocol';
import { roomContent } from '@/messages/state/content';
import { clock, DAY } from '../../base/clock';
import { sql } from '../../base/sql';
import { startServer, type TestServer } from '../../testing';
import { type Device, friends, newDevice, startedDevice } from '../testing';

vi.setConfig({ testTimeout: 60_000 });

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.stop());
// All tests share one server and one clock. Days left over from one test would count as days of
// disuse in the next.
afterEach(() => clock.reset());

const NO_PIN = { pinProtected: false, needsPin: false, needsSetup: true };
/**
 * Here needsPin stands beside a missing PIN: the backup is gone, but this device may not begin new
 * keys yet. As toEqual compares whole states, NO_PIN does not match while waits is true.
 */
const WAITING = { pinProtected: false, needsPin: true, needsSetup: false, waits: true };
const OPEN = { pinProtected: true, needsPin: false, needsSetup: false };
const LOCKED = 'Your messages are locked on this device.';

/** Ana with a friend and a conversation. */
async function ownerAndFriend() {
  const [ana, ben] = await friends(server, 2);
  const id = await ana.openRoom(ben.userId);
  await ben.send(id, roomContent('before'));
  return { ana, ben, id };
}

/** Nine wrong tries have gone before, with their pauses. */
async function deleteBackup(device: Device) {
  // Setting the count to 9 makes the one wrong try below the tenth. That try must be wrong, so no
  // test may choose 0000 as its PIN.
  await server.app.house.store.run(sql`UPDATE keyBackup SET wrongTries = 9 WHERE userId = ${device.userId}`);
  await expect(device.pin('0000', false)).rejects.toThrow('tenth wrong PIN');
}

/**
 * The order of the list is kept, and tests pick from it by index: the owner's first device comes
 * before later ones.
 */
const others = async (device: Device) => (await device.devices()).devices.filter(({ current }) => !current);
const changePassword = (device: Device) =>
  device.call('POST /api/mobile/settings', {
    action: 'password',
    currentPassword: 'demo-evening',
    newPassword: 'another-evening',
  });

// The tenth wrong try leaves a guessedPin behind, so rightsOf asks the stranger for a code or a
// week of disuse. Ana's phone is already among the account's devices and not on trial, so it may
// begin at once.
test('ten wrong PINs let nobody in, and the owner goes on with a new one', async () => {
  const { ana, ben, id } = await ownerAndFriend();
  await ana.pin('1234', true);
  const stranger = await startedDevice(server, ana.username);
  await deleteBackup(stranger);
  expect(server.app.house.outbox.letters.at(-1)).toMatchObject({
    to: `${ana.username}@demo.example`,
    subject: 'Ten wrong PINs have deleted your message backup',
  });

  // The stranger signed in by password alone, and Ana's phone was seen just now, so both ways
  // through isOwner are closed.
  expect(await stranger.start()).toEqual(WAITING);
  await expect(stranger.pin('6666', true)).rejects.toThrow(LOCKED);
  await expect(stranger.send(id, roomContent('as Ana'))).rejects.toThrow(LOCKED);
  await ben.send(id, roomContent('after'));
  expect(await stranger.read(id)).toEqual(['locked', 'locked']);

  expect(await ana.start()).toEqual(NO_PIN);
  await ana.send(id, roomContent('still me'));
  expect(await ana.pin('5678', true)).toEqual(OPEN);
  // The stranger's tries have not made it one of the account's devices.
  expect(await ana.devices()).toMatchObject({ devices: [{ current: true }] });
  expect(await stranger.start()).toMatchObject({ pinProtected: true, needsPin: true });
});

// The week runs from the last time any listed device was seen, not from the deletion. Ana's phone
// is seen on day 6, so day 12 is too early and day 13 is the first that will do.
test('who forgot the PIN gets in by a code from a letter, or once no other device is in use', async () => {
  const { ana, ben, id } = await ownerAndFriend();
  await ana.pin('1234', true);
  const byPassword = await startedDevice(server, ana.username);
  await deleteBackup(byPassword);

  await clock.advance(6 * DAY);
  // Whoever opens the app on her phone need not look at messages.
  await ana.call(`GET ${NEWS_PATH}`);
  await clock.advance(6 * DAY);
  expect(await byPassword.start()).toEqual(WAITING);
  // This call carries the newcomer's own mark, not that of Ana's phone, so it does not start her
  // week again.
  await byPassword.call(`GET ${NEWS_PATH}`);
  await clock.advance(DAY);
  // The app runs on, and looks at its devices now and then.
  const hears = vi.fn();
  byPassword.host.onPinState = hears;
  // Asking for the devices is enough to learn that the wait is over; the state arrives by the
  // hook, once, without another start.
  await byPassword.devices();
  expect(hears.mock.calls).toEqual([[NO_PIN]]);

  // A session made with a code passes isOwner without any wait. What was written under the old
  // keys stays locked, and Ben is told that Ana's keys are new.
  const byCode = await newDevice(server, ana.username, { byCode: true });
  expect(await byCode.start()).toEqual(NO_PIN);
  await ben.send(id, roomContent('after'));
  expect(await byCode.read(id)).toEqual(['locked', 'after']);
  expect(await ben.withNewKeys(id, true)).toEqual([{ name: ana.username, own: false }]);
});

test('a newcomer that replaced the keys goes without a PIN, and the owner’s other devices follow', async () => {
  const { ana, ben, id } = await ownerAndFriend();
  await ana.pin('1234', true);
  const tablet = await startedDevice(server, ana.username);
  await tablet.pin('1234', false);
  // Ana's phone meets the tablet here, before the keys are replaced. The next test leaves this
  // out, and there the tablet drops off the list together with the newcomer.
  await ana.start();
  const newcomer = await startedDevice(server, ana.username, { byCode: true });
  await deleteBackup(newcomer);
  // The newcomer is listed beside the phone and the tablet only once its new keys have begun, and
  // its PIN has to come after that.
  await vi.waitFor(async () => expect(await newcomer.devices()).toMatchObject({ devices: { length: 3 } }));
  await newcomer.pin('6666', true);

  expect(await ana.start()).toMatchObject({ needsPin: true, replaced: true });
  // The old PIN no longer fits, because the backup is now the one the newcomer made with 6666.
  await expect(ana.pin('1234', false)).rejects.toThrow('not right');
  const found = (await others(ana)).map(({ isNew, removable }) => [isNew, removable]);
  expect(found).toEqual([
    [true, false],
    [true, true],
  ]);
  // Index 1 is the newcomer, which joined after the tablet. Two devices remain, and the PIN it had
  // set is gone with it.
  expect((await ana.removeDevice((await others(ana))[1].id)).devices).toHaveLength(2);
  for (const own of [ana, tablet]) expect(await own.start()).toEqual(NO_PIN);
  await ben.send(id, roomContent('after'));
  for (const own of [ana, tablet]) expect(await own.read(id)).toEqual(['before', 'after']);
  expect(await newcomer.read(id)).toEqual(['locked', 'locked']);
});

test('a phone that has not met the tablet yet removes the newcomer all the same', async () => {
  const { ana } = await ownerAndFriend();
  await ana.pin('1234', true);
  const tablet = await startedDevice(server, ana.username);
  await tablet.pin('1234', false);
  const newcomer = await startedDevice(server, ana.username, { byCode: true });
  await deleteBackup(newcomer);
  await vi.waitFor(async () => expect(await newcomer.devices()).toMatchObject({ devices: { length: 3 } }));
  await newcomer.pin('6666', true);

  await ana.start();
  // Only Ana's phone is left, since it had not met the tablet. The tablet comes back below by
  // entering the new PIN.
  expect((await ana.removeDevice((await others(ana))[1].id)).devices).toHaveLength(1);
  expect(await ana.pin('5678', true)).toEqual(OPEN);
  expect(await tablet.pin('5678', false)).toEqual(OPEN);
});

// No PIN has been guessed and no device removed yet, so isOwner lets a password alone begin. What
// holds the newcomers back is their trial.
test('without a PIN a stranger sets one only until the owner removes the device, and does not come back', async () => {
  const { ana, ben, id } = await ownerAndFriend();
  const stranger = await startedDevice(server, ana.username);
  await stranger.pin('6666', true);
  const accomplice = await startedDevice(server, ana.username);
  await accomplice.pin('6666', false);
  // Six days are more than the one day of MAY_REMOVE_AFTER, so the refusal below comes from
  // trialEndsAt, which rightsOf puts first.
  await clock.advance(6 * DAY);
  for (const newcomer of [stranger, accomplice]) {
    const [owner] = await others(newcomer);
    await expect(newcomer.removeDevice(owner.id)).rejects.toThrow('too new');
  }
  clock.reset();

  await ana.start();
  expect((await others(ana)).map(({ isNew }) => isNew)).toEqual([true, true]);
  ana.host.onPinState = vi.fn();
  for (const { id } of await others(ana)) await ana.removeDevice(id);
  expect(ana.host.onPinState).toHaveBeenLastCalledWith(NO_PIN);
  expect(await ana.pin('1234', true)).toEqual(OPEN);
  await ben.send(id, roomContent('after'));
  expect(await ana.read(id)).toEqual(['before', 'after']);

  await stranger.signIn();
  expect(await stranger.start()).toMatchObject({ pinProtected: true, needsPin: true });
  // The new sign-in is later than the removal, but it had no code, and Ana's phone is in use. So
  // the stranger waits again.
  await deleteBackup(stranger);
  expect(await stranger.start()).toEqual(WAITING);
  expect(await stranger.read(id)).toEqual(['locked', 'locked']);
});

// The requests are built by hand, because a device that runs the engine would seal the real seed
// for everyone.
test('a newcomer that seals nothing of use to the owner’s device does not shut it out', async () => {
  const [ana] = await friends(server, 1);
  const { call } = await newDevice(server, ana.username);
  const [secret, seed] = [newSecret(), newSecret()];
  const headers = { [DEVICE_HEADER]: devicePass(secret) };
  const { devices }: OwnKeys = (await call(`GET ${KEYS_PATH}`, undefined, headers)).body;
  // Each holder gets a true vouch, but the first device, Ana's, gets 80 bytes that do not come
  // from sealFor. They have the length the schema wants, so the server accepts them.
  const holders = [...devices.map(({ publicKey }) => publicKey), publicKeyOf(secret)].map((key) => ({
    ...vouchFor(seed, key),
    sealed: key === devices[0].publicKey ? base64(new Uint8Array(80)) : sealFor(key, seed),
  }));
  const device = { publicKey: publicKeyOf(secret), label: 'Stranger' };
  const begun = { epoch: 1, identity: identityOf(seed), holders, device };
  expect((await call(`POST ${KEYS_PATH}/identities`, begun, headers)).status).toBe(200);
  const pin = { ...vouchFor(seed, publicKeyOf(newSecret())), salt: base64(new Uint8Array(16)), cost: 14 };
  const [proof, half, sealedKey] = [newSecret(), newSecret(), new Uint8Array(48)].map(base64);
  const backup = { ...pin, proof, half, sealedKey, parcels: [] };
  expect((await call(`POST ${KEYS_PATH}/backup`, backup, headers)).status).toBe(200);

  expect(await ana.start()).toMatchObject({ pinProtected: true, needsPin: true });
  // Ana's phone cannot open the new keys, yet it may remove others: it is first in the list, so
  // rightsOf sets no waiting time for it.
  expect(await ana.removeDevice(device.publicKey)).toMatchObject({ devices: [{ current: true }] });
  expect(await ana.start()).toEqual(NO_PIN);
});

// Both sides hold a device of the account here, so each can undo the other's keys until the
// password changes and the lost phone's session ends.
test('the finder of a lost phone has a say until the password is new, and the owner waits for neither', async () => {
  const { ana: lost, id } = await ownerAndFriend();
  await lost.pin('1234', true);
  const next = await startedDevice(server, lost.username, { byCode: true });
  await deleteBackup(next);
  expect(await next.start()).toEqual(NO_PIN);

  const [found] = await others(lost);
  await lost.removeDevice(found.id);
  await lost.pin('6666', true);
  expect(await next.start()).toMatchObject({ pinProtected: true, needsPin: true });

  expect((await changePassword(next)).status).toBe(200);
  await expect(lost.start()).rejects.toThrow('sign in');
  await deleteBackup(next);
  // The lost phone removed this one, which makes its session older than removedAt, and isOwner
  // refuses such a session even with a code. A new sign-in gives it a later createdAt.
  await next.signIn(true);
  expect(await next.start()).toEqual(NO_PIN);
  expect(await next.pin('5678', true)).toMatchObject(OPEN);
  await next.send(id, roomContent('mine'));
});

// The date of the session is checked before its code, so a code used before the removal counts for
// nothing afterwards.
test('a removed phone does not come back by the code that once signed it in', async () => {
  const { ana, id } = await ownerAndFriend();
  await ana.pin('1234', true);
  const lost = await startedDevice(server, ana.username, { byCode: true });
  await lost.pin('1234', false);
  await ana.removeDevice((await others(ana))[0].id);
  await ana.send(id, roomContent('after'));
  await lost.start();
  await deleteBackup(lost);
  expect(await lost.start()).toEqual(WAITING);
  // It keeps what the PIN had opened for it, but the message sent after its removal is under keys
  // it does not have.
  expect(await lost.read(id)).toEqual(['before', 'locked']);
  await lost.signIn(true);
  expect(await lost.start()).toEqual(NO_PIN);
});

// A new password does not shorten the week, which depends on when the account's devices were last
// seen.
test('a stranger who changes the password waits no less, and the owner’s phone goes on after a sign-in', async () => {
  const { ana, id } = await ownerAndFriend();
  await ana.pin('1234', true);
  const stranger = await startedDevice(server, ana.username);
  await changePassword(stranger);
  await deleteBackup(stranger);
  await clock.advance(6 * DAY);
  expect(await stranger.start()).toEqual(WAITING);

  await ana.signIn(true);
  // The phone keeps its mark through the new sign-in, so this call still counts as use. On day 12
  // it was seen six days ago, and the stranger goes on waiting.
  await ana.call(`GET ${NEWS_PATH}`);
  await clock.advance(6 * DAY);
  expect(await stranger.start()).toEqual(WAITING);
  expect(await ana.start()).toEqual(NO_PIN);
  expect(await ana.read(id)).toEqual(['before']);
});
