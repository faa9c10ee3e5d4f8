import { sha256 } from '@noble/hashes/sha2.js';
import { base64, utf8 } from '@/core/bytes';
import { succeeds } from './keys';
import type { Holder, Identity } from './protocol';
import type { EngineHost } from './types';

const secretOf = (userId: string) => `known.${userId}`;
export const markOf = ({ boxKey, signKey }: Identity) => `${boxKey} ${signKey}`;

/** Of a whole list: older keys open messages as well, and the server could slip in some before the newest. */
export const listMark = (identities: Identity[]): string =>
  `${identities.length}.${base64(sha256(utf8(identities.map(markOf).join('\n'))))}`;

/** The place of the last known identity, or -1 where the list does not hold what is known. */
function lastKnown(mark: string, identities: Identity[]): number {
  // Older apps, and their backups, name the newest keys alone.
  if (mark.includes(' ')) return identities.findIndex((identity) => markOf(identity) === mark);
  const count = Number.parseInt(mark, 10);
  return listMark(identities.slice(0, count)) === mark ? count - 1 : -1;
}

/** Whether each identity after the marked ones was signed by the one before it. */
export function descendsFrom(mark: string, identities: Identity[]): boolean {
  const known = lastKnown(mark, identities);
  return (
    known >= 0 && identities.every((next, epoch) => epoch <= known || succeeds(identities[epoch - 1], next))
  );
}

const GUARDED = 'guarded';

/**
 * While a Message PIN exists, an account's keys change only by the signature of the last ones. A device that has seen
 * one therefore believes no other keys of its own account, whatever the server says, until the PIN is typed there.
 */
export async function guardKeys(host: EngineHost, identities: Identity[]): Promise<void> {
  const mark = identities.length > 0 ? listMark(identities) : '';
  if (mark !== (await host.readSecret(GUARDED))) await host.writeSecret(GUARDED, mark);
}

/** A newcomer who was removed again may have begun keys in between: the next ones then follow from those of before. */
export async function areGuarded(host: EngineHost, identities: Identity[]): Promise<boolean> {
  const held = await host.readSecret(GUARDED);
  if (!held) return true;
  let last = lastKnown(held, identities);
  if (last < 0) return false;
  for (let next = last + 1; next < identities.length; next++) {
    if (succeeds(identities[last], identities[next])) last = next;
  }
  return last === identities.length - 1;
}

/** Keys that this device has begun itself are no stranger's, though no earlier ones have signed them. */
export async function guardOwnBeginning(host: EngineHost, identities: Identity[]): Promise<void> {
  if (await host.readSecret(GUARDED)) await guardKeys(host, identities);
}

const DEVICES = 'devices';

/** The account's devices as this one saw them while it last held the newest keys, whose word for them goes along. */
export async function keepDevices(host: EngineHost, devices: Holder[]): Promise<void> {
  const kept = JSON.stringify(devices.map(({ publicKey, vouch }) => ({ publicKey, vouch })));
  // On a full disk those of before stay.
  if (kept !== (await host.readSecret(DEVICES))) await host.writeSecret(DEVICES, kept).catch(() => {});
}

export const keptDevices = async (host: EngineHost): Promise<Holder[]> =>
  JSON.parse((await host.readSecret(DEVICES)) ?? '[]');

/** Keeps the keys under which this device last knew a person, and answers whether the new ones follow from them. */
export async function noteKeys(host: EngineHost, userId: string, identities: Identity[]): Promise<boolean> {
  const name = secretOf(userId);
  const held = await host.readSecret(name);
  const mark = listMark(identities);
  if (held === mark) return true;
  // On a full disk the older mark stays, and what comes next is compared with that.
  await host.writeSecret(name, mark).catch(() => {});
  return held === null || descendsFrom(held, identities);
}

/** The same for somebody whom this device does not know yet. */
export async function noteFirstKeys(host: EngineHost, userId: string, identities: Identity[]): Promise<void> {
  if (identities.length > 0 && (await host.readSecret(secretOf(userId))) === null)
    await noteKeys(host, userId, identities);
}
