import { succeeds } from './keys';
import type { Identity } from './protocol';
import type { EngineHost } from './types';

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
  const name = `known.${userId}`;
  const held = await host.readSecret(name);
  const newest = markOf(identities.at(-1)!);
  if (held === newest) return true;
  await host.writeSecret(name, newest);
  return held === null || descendsFrom(held, identities);
}
