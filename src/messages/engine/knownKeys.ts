import { succeeds } from './keys';
import type { Identity } from './protocol';
import type { EngineHost } from './types';

const secretOf = (userId: string) => `known.${userId}`;
const markOf = ({ boxKey, signKey }: Identity) => `${boxKey} ${signKey}`;

/** Whether each identity after the marked one was signed by the one before it. */
function descendsFrom(mark: string, identities: Identity[]): boolean {
  const known = identities.findIndex((identity) => markOf(identity) === mark);
  return (
    known >= 0 && identities.every((next, epoch) => epoch <= known || succeeds(identities[epoch - 1], next))
  );
}

/** Keeps the keys under which this device last knew a person, and answers whether the new ones follow from them. */
export async function noteKeys(host: EngineHost, userId: string, identities: Identity[]): Promise<boolean> {
  const name = secretOf(userId);
  const held = await host.readSecret(name);
  const newest = markOf(identities.at(-1)!);
  if (held === newest) return true;
  await host.writeSecret(name, newest);
  return held === null || descendsFrom(held, identities);
}

/** The same for somebody whom this device does not know yet. */
export async function noteFirstKeys(host: EngineHost, userId: string, identities: Identity[]): Promise<void> {
  if (identities.length > 0 && (await host.readSecret(secretOf(userId))) === null)
    await noteKeys(host, userId, identities);
}
