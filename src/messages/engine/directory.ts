// Other people's public keys, and the keys shared with them.
import { joined } from '@/core/joined';
import { english } from '@/design/sentence';
import type { Account } from './account';
import type { Header, Reader } from './envelope';
import type { Keyring } from './keyring';
import { pairKey } from './keys';
import { markOf, noteFirstKeys, noteKeys } from './knownKeys';
import { type Envelope, type Identity, type Member, threadPath } from './protocol';
import { inPieces } from './slices';
import type { EngineHost, Rekeyed, ServerCall } from './types';

/** Whether an honest server could have shown one list before the other: they only grow. */
const isWithin = (earlier: Identity[], later: Identity[]) =>
  earlier.every((identity, epoch) => later[epoch] && markOf(identity) === markOf(later[epoch]));

const isKeyless = ({ identities }: Member) => identities.length === 0;

export type Directory = ReturnType<typeof createDirectory>;

export function createDirectory(host: EngineHost, keyring: Keyring, account: Account) {
  const threads = new Map<string, Member[]>();
  const people = new Map<string, Identity[]>();
  /** The lists of each person's keys that messages may have been opened with since they were last compared. */
  const given = new Map<string, Identity[][]>();
  const pairKeys = new Map<string, Promise<Uint8Array>>();
  /** The members as they were when their keys were last compared with the known ones. */
  const compared = new WeakSet<Member[]>();

  const refreshOwn = joined(() => account.start());
  const fetchMembers = joined(async (threadId: string, orKept: ServerCall['orKept']) => {
    const { members } = await host.call<{ members: Member[] }>(`${threadPath(threadId)}/keys`, { orKept });
    threads.set(threadId, members);
    for (const { userId, identities } of members) {
      given.set(userId, [
        ...(given.get(userId) ?? []).filter((list) => !isWithin(list, identities)),
        identities,
      ]);
      people.set(userId, identities);
    }
    return members;
  });

  const membersOf = (threadId: string, afresh: boolean) =>
    (!afresh && threads.get(threadId)) || fetchMembers(threadId, !afresh);
  const identitiesOf = (userId: string) =>
    userId === host.userId ? account.identities() : people.get(userId);

  async function keyBetween(mine: Identity, theirs: Identity): Promise<Uint8Array> {
    const name = mine.boxKey + theirs.boxKey;
    const held = pairKeys.get(name);
    if (held) return held;
    const seed = keyring.seedOf(mine);
    if (!seed) throw new Error('This device does not hold the key.');
    // Those of a large group take a phone seconds.
    const key = inPieces(() => pairKey(seed, theirs.boxKey));
    pairKeys.set(name, key);
    return key;
  }

  /** Somebody who is written to is known from then on, also when their chat has never been open. */
  async function rememberFirstKeys(members: Member[]): Promise<void> {
    if (compared.has(members)) return;
    for (const { userId, identities } of members) await noteFirstKeys(host, userId, identities);
  }

  return {
    /**
     * The members whose keys follow from none that this device knew: a new phone, or an eavesdropper. Each change is
     * answered once, so only a caller that shows it may ask.
     */
    async withNewKeys(threadId: string, afresh: boolean): Promise<Rekeyed[]> {
      const members = await membersOf(threadId, afresh);
      if (compared.has(members)) return [];
      compared.add(members);
      const found: Rekeyed[] = [];
      for (const { userId, name, identities } of members) {
        const own = userId === host.userId;
        if (own && identities.length > account.identities().length) await refreshOwn();
        const keys = own ? account.identities() : identities;
        const hasStrayed = !own && given.get(userId)?.some((list) => !isWithin(list, keys));
        given.delete(userId);
        const follows = keys.length === 0 || (await noteKeys(host, userId, keys));
        if (hasStrayed || !follows) found.push({ name, own });
      }
      return found;
    },

    /** Whom a new message is sealed for. The server refuses one sealed under keys that are no longer the newest. */
    async addressing(threadId: string, afresh: boolean): Promise<Omit<Header, 'id'> & { readers: Reader[] }> {
      // Says why, where this device was removed meanwhile.
      if (afresh || !account.isUnlocked()) await account.start();
      account.unlockedSeed();
      // A member without keys may have opened the app since.
      const members = await membersOf(threadId, afresh || !!threads.get(threadId)?.some(isKeyless));
      await rememberFirstKeys(members);
      const keyless = members.find(isKeyless);
      if (keyless) {
        throw new Error(
          english('{name} can’t get encrypted messages before opening Zemb. Try again after that.', {
            name: keyless.name,
          }),
        );
      }
      const own = account.identities();
      const readers = members.map(async ({ userId, identities }) => {
        const theirs = userId === host.userId ? own : identities;
        return { userId, epoch: theirs.length - 1, pairKey: await keyBetween(own.at(-1)!, theirs.at(-1)!) };
      });
      const senderEpoch = own.length - 1;
      return { threadId, senderId: host.userId, senderEpoch, readers: await Promise.all(readers) };
    },

    /** The key that this account, at one of its epochs, shares with the sender of a message. */
    async keyWithSender(
      { threadId, senderId, senderEpoch }: Envelope,
      ownEpoch: number,
    ): Promise<Uint8Array> {
      if (!account.identities()[ownEpoch]) await refreshOwn();
      for (const orKept of ['soon', true] as const)
        if (!identitiesOf(senderId)?.[senderEpoch]) await fetchMembers(threadId, orKept);
      const mine = account.identities()[ownEpoch];
      const theirs = identitiesOf(senderId)?.[senderEpoch];
      // The reader's own messages were sealed under one and the same keys, which the server does not hold.
      const isForged = senderId === host.userId && senderEpoch !== ownEpoch;
      if (!mine || !theirs || isForged) throw new Error('The message names keys that nobody has.');
      return keyBetween(mine, theirs);
    },
  };
}
