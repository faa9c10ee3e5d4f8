/*
 * Runs real message engines against one started server and checks who can read, send and change
 * keys as devices and PINs come and go. Most cases start from a pair of friends with one message
 * already sent, then add devices of the first one. To lose, repeat or falsify answers, a test
 * replaces `call` on a device's host; to act as a dishonest server, it writes to the store
 * directly. The server is shared by the whole run, so the clock, which several tests move by days,
 * is put back after each.
 */
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { base64, fromBase64 } from '@/core/bytes';
import { createEngine } from '@/messages/engine/engine';
import { newMessageId, readEnvelope, sealEnvelope } from '@/messages/engine/envelope';
import { KEYRING, readKeyring } from '@/messages/engine/keyring';
import {
  devicePass,
  identityOf,
  newSecret,
  pairKey,
  publicKeyOf,
  sealFor,
  vouchFor,
} from '@/messages/engine/keys';
import {
  DEVICE_HEADER,
  KEYS_PATH,
  type Member,
  type OpenedBackup,
  type OwnKeys,
} from '@/messages/engine/protocol';
import type { ServerCall } from '@/messages/engine/types';
import { roomContent } from '@/messages/state/content';
import { clock, DAY, MINUTE } from '../../base/clock';
import { sql } from '../../base/sql';
import { startServer, type TestServer } from '../../testing';
import { type Device, friends, newDevice, startedDevice } from '../testing';
import { addDevice, MAX_DEVICES } from './devices';

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.stop());
afterEach(() => clock.reset());

/**
 * The three states that a device can find itself in: a PIN exists and must still be typed here, a
 * PIN exists and is settled here, or the account has none.
 */
const LOCKED = { pinProtected: true, needsPin: true, needsSetup: false };
const OPEN = { pinProtected: true, needsPin: false, needsSetup: false };
const NO_PIN = { pinProtected: false, needsPin: false, needsSetup: true };

/**
 * The message "before" is sent while ana has a single device. Whether a later device reads it
 * shows whether the older keys have reached it.
 */
async function pair() {
  const [ana, ben] = await friends(server, 2);
  const id = await ana.openRoom(ben.userId);
  await ben.send(id, roomContent('before'));
  return { ana, ben, id };
}

/**
 * Takes the first that is not the caller's own, so it is clear which one is meant only while the
 * account has two devices.
 */
const otherDevice = async (device: Device) =>
  (await device.devices()).devices.find(({ current }) => !current)!;

test.each([true, false])('whose browser forgets is let in for ever (PIN: %s)', async (hasPin) => {
  const { ana, ben, id } = await pair();
  if (hasPin) await ana.pin('1234', true);
  // The added devices must be vouched for with ana's real seed, as any holder of her keys would
  // do.
  const [seed] = Object.values(readKeyring(await ana.host.readSecret(KEYRING))!.seeds);
  // Runs 49 times for a limit of 50, as ana's own device is the first.
  for (let others = 1; others < MAX_DEVICES; others++) {
    const device = vouchFor(fromBase64(seed), publicKeyOf(newSecret()));
    const caller = { userId: ana.userId, pass: device.publicKey };
    await addDevice(server.app.house.store, caller, { ...device, label: 'Browser' });
  }
  const next = await newDevice(server, ana.username);
  // Without a PIN the device is let in by `start`, with one only by `pin`, so the refusal may come
  // from either.
  const enter = async () => (await next.start()) && (hasPin ? next.pin('1234', false) : undefined);
  await expect(enter()).rejects.toThrow('Too many devices');

  // Exactly the two weeks after which an idle device may be dropped to make room.
  await clock.advance(14 * DAY);
  // Her device has been idle as long as the others, and must show itself before room is made, or
  // it could be the one to go.
  await ana.start();
  await enter();
  await ben.send(id, roomContent('after'));
  for (const device of [ana, next]) expect(await device.read(id)).toContain('after');
  // One idle browser left and the new device came, so the account is at the limit again.
  expect((await ana.devices()).devices).toHaveLength(MAX_DEVICES);
});

describe('with a Message PIN', () => {
  test('a new device is locked until it is given the PIN, also in Arabic digits', async () => {
    const { ana, id } = await pair();
    await expect(ana.pin('12a4', true)).rejects.toThrow('4 to 6 digits');
    expect(await ana.pin('1234', true)).toEqual(OPEN);
    // A first PIN carries no proof of the present one, and the server refuses it where a backup
    // exists.
    await expect(ana.pin('9999', true)).rejects.toThrow('already has a Message PIN');

    const tablet = await newDevice(server, ana.username);
    expect(await tablet.start()).toEqual(LOCKED);
    expect(await tablet.read(id)).toEqual(['locked']);
    await expect(tablet.send(id, roomContent('no'))).rejects.toThrow('Enter your Message PIN');
    // One wrong try of ten is used up; the right PIN on the next line clears the count.
    await expect(tablet.pin('4321', false)).rejects.toThrow('9 tries left');
    // The same four digits as 1234, so both ways of writing them must lead to the same proof.
    expect(await tablet.pin('١٢٣٤', false)).toEqual(OPEN);
    await tablet.send(id, roomContent('from the tablet'));
    // The message from before the tablet existed opens now, because the backup brought the older
    // keys.
    expect(await tablet.read(id)).toEqual(['before', 'from the tablet']);

    const seen = await otherDevice(ana);
    // The PIN has ended the tablet's trial, yet it still counts as new: it was added less than
    // three days ago and is not the account's first device.
    expect(seen.isNew).toBe(true);
    expect((await tablet.devices()).devices.find(({ current }) => current)?.fingerprint).toBe(
      seen.fingerprint,
    );
  });

  test('the PIN opens messages in every tab of a browser', async () => {
    const { ana, id } = await pair();
    await ana.pin('1234', true);
    const tab = await startedDevice(server, ana.username);
    // A second engine on the same host stands for another tab: the two share the stored keyring
    // but not their memory.
    const other = await createEngine(tab.host);
    expect(await other.start()).toEqual(LOCKED);
    await tab.pin('1234', false);
    // The other tab never gets the PIN itself; starting again is enough to find what the first one
    // stored.
    expect(await other.start()).toEqual(OPEN);
    await other.send(id, roomContent('from the other tab'));
  });

  test('a damaged keyring is a new device; one that cannot be read just now stays as it is', async () => {
    const { ana } = await pair();
    await ana.pin('1234', true);
    const held = await ana.host.readSecret(KEYRING);
    // A store that fails to answer must not be taken for an empty one, or the device would write a
    // new keyring over the good one.
    const readSecret = () => Promise.reject(new Error('The store is locked.'));
    await expect(createEngine({ ...ana.host, readSecret })).rejects.toThrow('locked');
    expect(await ana.host.readSecret(KEYRING)).toBe(held);

    // Nine characters cut off the end make the keyring unreadable, and the device begins again as
    // one that the account does not know.
    await ana.host.writeSecret(KEYRING, held!.slice(0, -9));
    const begunAnew = await createEngine(ana.host);
    expect(await begunAnew.start()).toEqual(LOCKED);
    expect(await begunAnew.pin('1234', false)).toEqual(OPEN);
  });

  test('a removed device reads nothing new; the others and the backup go on', async () => {
    const { ana, ben, id } = await pair();
    await ana.pin('1234', true);
    const lost = await startedDevice(server, ana.username);
    await lost.pin('1234', false);
    // Having typed the PIN does not yet allow a new device to remove an older one.
    await expect(lost.removeDevice((await otherDevice(lost)).id)).rejects.toThrow('too new');

    // Removal begins a new identity, whose parcels go to the remaining device and the backup but
    // not to the lost one.
    expect((await ana.removeDevice((await otherDevice(ana)).id)).devices).toHaveLength(1);
    // Ben still holds the old keys; the server makes him fetch the new ones.
    await ben.send(id, roomContent('after'));
    await expect(lost.send(id, roomContent('still here'))).rejects.toThrow('Enter your Message PIN');
    // It keeps what it could read before, and the message sealed for the new identity stays shut.
    expect(await lost.read(id)).toEqual(['before', 'locked']);
    expect(await lost.start()).toEqual(LOCKED);
    expect(await ana.read(id)).toEqual(['before', 'after']);

    // The refused change must leave the old PIN in force, which the next line relies on.
    await expect(ana.changePin('0000', '555555')).rejects.toThrow('not right');
    await ana.changePin('1234', '555555');
    const next = await startedDevice(server, ana.username);
    await expect(next.pin('1234', false)).rejects.toThrow('not right');
    await next.pin('555555', false);
    // The backup has come through both the removal and the change of PIN, and still holds the keys
    // of both epochs.
    expect(await next.read(id)).toEqual(['before', 'after']);
  });

  test('a PIN is set and changed although the answer is lost', async () => {
    const [ana] = await friends(server, 1);
    const { call } = ana.host;
    // The request reaches the server and takes effect; only the answer is lost. The engine has to
    // find out by itself that its PIN was stored.
    ana.host.call = async (path, options) => {
      const answer = await call(path, options);
      if (path === `${KEYS_PATH}/backup`) throw new Error('Cut off.');
      return answer as never;
    };
    expect(await ana.pin('1234', true)).toEqual(OPEN);
    // Each change needs the PIN from the step before as its proof, so a setting wrongly taken for
    // failed would show here.
    await ana.changePin('1234', '5678');
    await ana.changePin('5678', '2468');
  });

  test.each([
    ['ends the line', [`${KEYS_PATH}/backup`, KEYS_PATH]],
    ['is not seen among the keys', [KEYS_PATH]],
  ])('a PIN whose setting %s holds, and the next try knows it', async (_, lost) => {
    const [ana] = await friends(server, 1);
    const { call } = ana.host;
    async function withoutAnswer(work: Promise<unknown>) {
      // Requests get through undisturbed until the backup has been sent; from then on the listed
      // paths lose their answers.
      let isSet = false;
      ana.host.call = async (path, options) => {
        const answer = await call(path, options);
        isSet ||= path === `${KEYS_PATH}/backup`;
        // Keys as they were before would do for reading messages alone.
        if (isSet && lost.includes(path) && !options?.orKept) throw new Error('Cut off.');
        return answer as never;
      };
      await expect(work).rejects.toThrow('Cut off.');
      // Puts the undisturbed call back, so that the next try runs on a good line.
      ana.host.call = call;
    }
    await withoutAnswer(ana.pin('1234', true));
    // The server holds this PIN already, and the same one asked for again must end as a success
    // and not as a refusal.
    expect(await ana.pin('1234', true)).toEqual(OPEN);
    await withoutAnswer(ana.changePin('1234', '5678'));
    // Names the old PIN although the server has moved on to the new one, as somebody would who saw
    // the first try fail.
    await ana.changePin('1234', '5678');
    await withoutAnswer(ana.changePin('5678', '1357'));
    // Here the second try wants another PIN than the lost one. The user is told that 1357 holds,
    // and must give it as the present PIN from then on.
    await expect(ana.changePin('5678', '2468')).rejects.toThrow('had set your new Message PIN');
    await ana.changePin('1357', '2468');
    // Its owner may see that it holds, and change it weeks later.
    await withoutAnswer(ana.changePin('2468', '8642'));
    await ana.changePin('8642', '9753');
    const next = await startedDevice(server, ana.username);
    expect(await next.pin('9753', false)).toEqual(OPEN);
  });

  test('a PIN whose setting arrives after the next try was sent holds, and the one after that knows it', async () => {
    const [ana] = await friends(server, 1);
    await ana.pin('1234', true);
    const { call } = ana.host;
    // Holds back one backup request, which is delivered only when the next one is made.
    let arrive = async () => {};
    ana.host.call = async (path, options) => {
      if (path !== `${KEYS_PATH}/backup`) return call(path, options);
      await arrive();
      arrive = () => call(path, options);
      throw new Error('Cut off.');
    };
    // The first request waits, and arrives as the second is made; the second is held back in turn
    // and never sent. Both look like failures to the device.
    for (const _ of ['held up', 'lost'])
      await expect(ana.changePin('1234', '5678')).rejects.toThrow('Cut off.');
    ana.host.call = call;
    // By now the held-up request has made 5678 the PIN, so the old one named here no longer fits
    // at the server.
    await ana.changePin('1234', '5678');
    const next = await startedDevice(server, ana.username);
    expect(await next.pin('5678', false)).toEqual(OPEN);
  });

  test('what a phone sends again by itself, as its line has died, counts once', async () => {
    const { ana, ben, id } = await pair();
    const sendTwice = ({ host }: Device) => {
      const { call } = host;
      host.call = async (path, options) => {
        // The first sending may fail without stopping the second, and the engine sees only the
        // answer to the second. Requests without a method go out once.
        if (options?.method) await call(path, options).catch(() => {});
        return call(path, options);
      };
    };
    sendTwice(ana);
    expect(await ana.pin('1234', true)).toEqual(OPEN);
    await ana.changePin('1234', '5678');
    const message = await ana.send(id, roomContent('0'));
    // Five edits arrive as ten requests, and the last text must still be the one that stands.
    for (const text of ['1', '2', '3', '4', '5']) await ana.editText(id, message, text, null);
    expect(await ben.read(id)).toEqual(['before', '5']);
    const tablet = await startedDevice(server, ana.username);
    sendTwice(tablet);
    await expect(tablet.pin('4321', false)).rejects.toThrow('9 tries left');
    // Two wrong PINs, each sent twice, use up two tries and not four.
    await expect(tablet.pin('8765', false)).rejects.toThrow('8 tries left');
    expect(await tablet.pin('5678', false)).toEqual(OPEN);
    // The repeated removal must end as a success too, although the device is already gone when it
    // arrives.
    expect((await ana.removeDevice((await otherDevice(ana)).id)).devices).toHaveLength(1);
  });

  test('a PIN set on a new device brings the old history there, once it is typed on the old one', async () => {
    const { ana, ben, id } = await pair();
    const phone = await startedDevice(server, ana.username);
    await ben.send(id, roomContent('after'));
    // Without a PIN to type, the phone began keys of its own. Neither it nor the backup that it
    // makes has the older ones, hence `inBoth`.
    expect(await phone.pin('1234', true)).toEqual({ ...OPEN, missing: 'inBoth' });
    expect(await phone.read(id)).toEqual(['locked', 'after']);

    ana.host.onPinState = vi.fn();
    // The refusal also lets ana's device learn of the phone's PIN. It holds the older keys that
    // the backup lacks, so it reports `inBackup`.
    await expect(ana.pin('9999', true)).rejects.toThrow('already has a Message PIN');
    await vi.waitFor(() => expect(ana.host.onPinState).toBeCalledWith({ ...OPEN, missing: 'inBackup' }));
    expect(await ana.start()).toEqual({ ...OPEN, missing: 'inBackup' });
    await expect(ana.pin('4321', false)).rejects.toThrow('not right');
    // The wrong PIN on the old device has brought nothing into the backup.
    expect(await phone.start()).toEqual({ ...OPEN, missing: 'inBoth' });
    expect(await ana.pin('1234', false)).toEqual(OPEN);

    // The right PIN on the old device has filled the backup. The phone alone lacks the older keys
    // now, and gets them by typing the PIN again.
    expect(await phone.start()).toEqual({ ...OPEN, missing: 'here' });
    expect(await phone.pin('1234', false)).toEqual(OPEN);
    const next = await startedDevice(server, ana.username);
    await next.pin('1234', false);
    for (const device of [phone, next]) expect(await device.read(id)).toEqual(['before', 'after']);
  });

  test('five wrong tries pause, even when sent at once, and ten delete the backup', async () => {
    const { ana, id } = await pair();
    await ana.pin('1234', true);
    const thief = await startedDevice(server, ana.username);
    // Sends a random proof straight to the route, which passes by the engine and shows the bare
    // status.
    const guess = async () =>
      (await thief.call(`POST ${KEYS_PATH}/backup/open`, { proof: base64(newSecret()) })).status;

    const burst = await Promise.all(Array.from({ length: 8 }, guess));
    // The five tries that are counted answer 403, and the fifth starts the pause that turns the
    // other three away with 429. If the tries were not counted one after another, more of them
    // would get through.
    expect(burst.sort()).toEqual([403, 403, 403, 403, 403, 429, 429, 429]);
    // The right PIN is refused as well while the pause lasts.
    await expect(thief.pin('1234', false)).rejects.toThrow('Try again in 15 minutes.');
    // These are tries six to ten. Each of the first four starts a new pause of 15 minutes, so the
    // clock moves on before every guess, and the tenth answers 410 as the backup goes.
    for (const status of [403, 403, 403, 403, 410]) {
      await clock.advance(15 * MINUTE);
      expect(await guess()).toBe(status);
    }
    expect(await ana.start()).toEqual(NO_PIN);
    // The loss of the backup takes nothing from a device that already has its keys.
    await ana.send(id, roomContent('still here'));
  });

  test('whose PIN is forgotten can set another once the last try has deleted the backup', async () => {
    const { ana, ben, id } = await pair();
    await ana.pin('1234', true);
    const phone = await startedDevice(server, ana.username, { byCode: true });
    // Sets the count to nine directly, so a single wrong PIN is the tenth and no pauses need
    // waiting out.
    await server.app.house.store.run(sql`UPDATE keyBackup SET wrongTries = 9 WHERE userId = ${ana.userId}`);
    phone.host.onPinState = vi.fn();
    await expect(phone.pin('4321', false)).rejects.toThrow('tenth wrong PIN');
    // The engine must report by itself that the PIN is gone, since `pin` ended in a refusal.
    await vi.waitFor(() => expect(phone.host.onPinState).toHaveBeenLastCalledWith(NO_PIN));
    expect(await phone.pin('5678', true)).toMatchObject(OPEN);
    await ben.send(id, roomContent('after'));
    // The phone never got the older keys and has begun new ones, so it reads only what came after.
    expect(await phone.read(id)).toEqual(['locked', 'after']);
    // The other device knew the old PIN: it sends nothing under keys that somebody else may have begun.
    expect(await ana.start()).toMatchObject({ needsPin: true, replaced: true });
    await expect(ana.send(id, roomContent('to whom?'))).rejects.toThrow('Enter your Message PIN');
    await ana.pin('5678', false);
    // Typing the new PIN shows ana's device that the new keys belong to its owner. It still has
    // the older ones, and so reads both messages.
    expect(await ana.read(id)).toEqual(['before', 'after']);
  });

  test('keys that the server makes up for an account with a PIN are refused, also by the PIN', async () => {
    const { ana, id } = await pair();
    await ana.pin('1234', true);
    // The server invents a seed, adds it as the second identity without a signature from the
    // first, and gives every holder a fitting vouch and parcel. Only the missing signature tells
    // these keys from a proper renewal.
    const seed = newSecret();
    const { boxKey, signKey } = identityOf(seed);
    const { userId } = ana;
    const holders = await server.app.house.store.all<{ publicKey: string }>(
      sql`SELECT publicKey FROM keyHolder WHERE userId = ${userId}`,
    );
    await server.app.house.store.batch([
      sql`INSERT INTO messageIdentity VALUES (${userId}, 1, ${boxKey}, ${signKey}, NULL, ${new Date()})`,
      ...holders.flatMap(({ publicKey }) => [
        sql`UPDATE keyHolder SET vouch = ${vouchFor(seed, publicKey).vouch}
          WHERE userId = ${userId} AND publicKey = ${publicKey}`,
        sql`INSERT INTO keyParcel VALUES (${userId}, ${publicKey}, 1, ${sealFor(publicKey, seed)})`,
      ]),
    ]);
    // The device goes back to asking for the PIN, and reports that its keys were replaced, instead
    // of taking the new ones over.
    expect(await ana.start()).toEqual({ ...LOCKED, replaced: true });
    await expect(ana.send(id, roomContent('no'))).rejects.toThrow('Enter your Message PIN');
    // The backup's own parcel leads to the invented seed as well, so the right PIN must not be
    // enough to accept it.
    await expect(ana.pin('1234', false)).rejects.toThrow('could not be opened');
    await expect(ana.send(id, roomContent('no'))).rejects.toThrow('Enter your Message PIN');
    // The refused keys cost nothing that was readable before.
    expect(await ana.read(id)).toEqual(['before']);

    // The right keys in a later answer do not vouch for those of the one before.
    await server.app.house.store.run(sql`DELETE FROM messageIdentity WHERE userId = ${userId} AND epoch = 1`);
    expect(await ana.start()).toEqual(OPEN);
    await ana.send(id, roomContent('under the right ones'));
    // Both messages were sealed by identities of epoch 0, so nothing went out under the invented
    // one.
    expect((await ana.thread(id)).messages.map(({ body }) => readEnvelope(body, id).senderEpoch)).toEqual([
      0, 0,
    ]);
  });

  test('older keys that the server slips in before the right ones do not come to a new device with the PIN', async () => {
    const { ana, ben, id } = await pair();
    await ana.pin('1234', true);
    const next = await newDevice(server, ana.username);
    const spy = newSecret();
    const { call } = next.host;
    // Asks with a pass that belongs to no device of the account; the answer still names the
    // backup's public key, to which the spy's seed is sealed below.
    const { backup }: OwnKeys = await call(KEYS_PATH, { headers: { [DEVICE_HEADER]: devicePass(spy) } });
    next.host.call = async <T>(path: string, request?: ServerCall) => {
      const answer = await call<T & Partial<OwnKeys & OpenedBackup>>(path, request);
      // Put in front, the spy's identity takes epoch 0 and moves the real one to 1.
      answer.identities?.unshift(identityOf(spy));
      // Goes with the identity slipped in above: a parcel for epoch 0 that the backup's key can
      // open.
      if (path === `${KEYS_PATH}/backup/open`)
        answer.parcels?.push({ epoch: 0, sealed: sealFor(backup!.publicKey, spy) });
      return answer;
    };
    await next.start();
    await expect(next.pin('1234', false)).rejects.toThrow('could not be opened');

    const { members } = await call<{ members: Member[] }>(`/api/mobile/messages/${id}/keys`);
    const [{ boxKey }] = members.find(({ userId }) => userId === ben.userId)!.identities;
    const header = { id: newMessageId(), threadId: id, senderId: ben.userId, senderEpoch: 0 };
    // The spy's seed and ben's public key give the same pair key that ben would share with the
    // spy's identity. A device that had accepted that identity would therefore open the forged
    // message as his.
    const reader = { userId: ana.userId, epoch: 0, pairKey: pairKey(spy, boxKey) };
    const forged = sealEnvelope(header, roomContent('I owe you 500'), [reader]);
    await expect(next.decrypt(id, forged)).rejects.toThrow('could not be opened');
  });

  test('a sign-in alone adds no device and replaces no keys', async () => {
    const [ana] = await friends(server, 1);
    await ana.pin('1234', true);
    const { call } = await newDevice(server, ana.username);
    // The sign-in is real, but the seed and the device pass are made up, so nothing sent here
    // comes from the account's keys.
    const [seed, headers] = [newSecret(), { [DEVICE_HEADER]: base64(newSecret()) }];
    const holder = vouchFor(seed, publicKeyOf(newSecret()));
    const device = { ...holder, label: 'Thief' };
    const holders = [{ ...holder, sealed: base64(new Uint8Array(80)) }];
    const renew = (identity: object) =>
      call(`POST ${KEYS_PATH}/identities`, { epoch: 1, identity, holders, device }, headers);

    // Refused by requireVouch, as the account's newest identity has not vouched for this holder.
    expect((await call(`POST ${KEYS_PATH}/devices`, device, headers)).status).toBe(409);
    // An identity without a signature is a fresh start, which is closed while a PIN guards the
    // account.
    expect((await renew(identityOf(seed))).status).toBe(409);
    // This one is signed, but by a stranger's key and from a device that is not among the
    // account's, which gives 403 instead of 409.
    expect((await renew(identityOf(seed, newSecret()))).status).toBe(403);
  });
});

describe('without a Message PIN', () => {
  test('a new device reads from now on, the old one everything, and senders are told once', async () => {
    const { ana, ben, id } = await pair();
    const second = await newDevice(server, ana.username);
    expect(await second.start()).toEqual(NO_PIN);
    await ben.send(id, roomContent('after'));
    // The second device began keys of its own, and nothing has brought it those from before.
    expect(await second.read(id)).toEqual(['locked', 'after']);
    expect(await ana.read(id)).toEqual(['before', 'after']);
    // Told at the first asking, ben hears nothing at the second. Ana learns of new keys in her own
    // account, while the device that began them has nothing to be told.
    expect(await ben.withNewKeys(id, false)).toEqual([{ name: ana.username, own: false }]);
    expect(await ben.withNewKeys(id, true)).toEqual([]);
    expect(await ana.withNewKeys(id, true)).toEqual([{ name: ana.username, own: true }]);
    expect(await second.withNewKeys(id, true)).toEqual([]);
  });

  test('an answer from before this device was let in begins no new keys', async () => {
    const { ana, id } = await pair();
    const { call } = ana.host;
    ana.host.call = async <T>(path: string, request?: ServerCall) => {
      const answer = await call<T>(path, request);
      // Only answers that may come from what was kept lose their devices, as if they dated from
      // before this one was added.
      return request?.orKept && path === KEYS_PATH ? { ...answer, devices: [] } : answer;
    };
    expect(await ana.start()).toEqual(NO_PIN);
    await ana.send(id, roomContent('after'));
    // Epoch 0 shows that the device went on with its first identity and did not begin another.
    expect(readEnvelope((await ana.thread(id)).messages.at(-1)!.body, id).senderEpoch).toBe(0);
  });

  test('a new device may remove the others after a week, and they return only by signing in', async () => {
    const { ana, id } = await pair();
    const second = await startedDevice(server, ana.username);
    expect((await second.devices()).canRemoveOthersAt).toBeDefined();
    // Seven days are the length of a new device's trial.
    await clock.advance(7 * DAY);
    expect(await second.removeDevice((await otherDevice(second)).id)).toEqual({
      devices: [expect.objectContaining({ current: true })],
    });
    // The older device has been removed in turn. It waits and cannot begin new keys by itself;
    // only a new sign-in lets it back.
    expect(await ana.start()).toMatchObject({ waits: true });
    await expect(ana.send(id, roomContent('still here'))).rejects.toThrow('are locked on this device');

    await ana.signIn(true);
    expect(await ana.start()).toEqual(NO_PIN);
  });

  test('keys that the server slips in beside the right ones are told, and never speak as the reader', async () => {
    const { ana, ben, id } = await pair();
    expect(await ana.withNewKeys(id, true)).toEqual([]);
    const spy = newSecret();
    const { call } = ana.host;
    // Fetches the true identities before the answers are falsified, as the forged messages need
    // ana's real public key.
    const { identities }: OwnKeys = await call(KEYS_PATH, { headers: { [DEVICE_HEADER]: devicePass(spy) } });
    const forged = (senderId: string, senderEpoch: number, epoch: number) => {
      const header = { id: newMessageId(), threadId: id, senderId, senderEpoch };
      // `epoch` tells which of the reader's identities the copy is for. It is 1 below, because the
      // spy's identity pushes ana's real one to the second place.
      const reader = { userId: ana.userId, epoch, pairKey: pairKey(spy, identities[0].boxKey) };
      return sealEnvelope(header, roomContent('I owe you 500'), [reader]);
    };
    ana.host.call = async <T>(path: string, request?: ServerCall) => {
      const answer = await call<T & Partial<OwnKeys & { members: Member[] }>>(path, request);
      answer.identities?.unshift(identityOf(spy));
      for (const { userId, identities } of answer.members ?? [])
        if (userId === ben.userId) identities.push(identityOf(spy), identities[0]);
      return answer;
    };
    await ana.start();
    // Claims to come from ana herself, under the spy's epoch 0. A device must know its own
    // account's keys, so this has to fail.
    await expect(ana.decrypt(id, forged(ana.userId, 0, 1))).rejects.toThrow('could not be opened');
    // From ben it does open, for ana's device cannot tell his added keys from a new device of his.
    // What protects her is the notice checked below.
    await ana.decrypt(id, forged(ben.userId, 1, 1));
    ana.host.call = call;
    expect(await ana.withNewKeys(id, true)).toContainEqual({ name: ben.username, own: false });
  });

  test('a device that the server slips into the list gets no keys', async () => {
    const [ana] = await friends(server, 1);
    await startedDevice(server, ana.username);
    // Looked up before the spy is added, while there is only one other device to find.
    const removed = await otherDevice(ana);
    // Vouched for with a random seed, so the row looks complete but does not fit ana's identity.
    const { publicKey, vouch } = vouchFor(newSecret(), publicKeyOf(newSecret()));
    await server.app.house.store.batch([
      sql`INSERT INTO keyHolder VALUES (${ana.userId}, ${publicKey}, ${vouch})`,
      sql`INSERT INTO messageDevice (userId, publicKey, passHash, label, addedAt, lastSeenAt)
        VALUES (${ana.userId}, ${publicKey}, '', 'Spy', ${new Date()}, ${new Date()})`,
    ]);
    // Removing a device means sealing the new keys for all that stay. The one that cannot be
    // verified is among them, so the whole removal stops.
    await expect(ana.removeDevice(removed.id)).rejects.toThrow('could not be verified');
    // Once the false device is the one leaving, nothing has to be sealed for it, and the two real
    // ones remain.
    expect((await ana.removeDevice(publicKey)).devices).toHaveLength(2);
  });
});
