/*
 * Checks what a device sends about an account's message keys and hands it to the functions that
 * keep identities, devices and the backup. Each body passes a schema tied to its protocol type
 * before it goes on. A request is turned into an Asker, or into a Caller that also carries the
 * device pass and the session token. The handlers that change something answer ok only after the
 * awaited work has ended.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import {
  type BackupProof,
  DEVICE_HEADER,
  KEYS_PATH,
  type NewBackup,
  type NewDevice,
  type NewIdentity,
} from '@/messages/engine/protocol';
import { originOf } from '../../base/gate';
import type { House } from '../../base/house';
import { read } from '../../base/refusal';
import { schemaOf } from '../../base/schema';
import { sessionTokenOf } from '../../base/viewer';
import { type Asker, admitDevice, openBackup, setBackup } from './backup';
import { type Caller, MAX_DEVICES } from './devices';
import { ownKeys, renewIdentity } from './identities';
import { noteMessages } from './openings';

/** So many bytes, as base64. */
export const bytes = (count: number) => z.base64().length(Math.ceil(count / 3) * 4);

/**
 * The length is counted in base64 characters: 32 bytes fill 11 groups of three, so a key has 44. A
 * signature has 88 and a sealed seed 108.
 */
const key = bytes(32);
const signature = bytes(64);
const sealedSeed = bytes(80);
const epoch = z.int().min(0);
const label = z.string().trim().min(1).max(60);
const holder = z.object({ publicKey: key, vouch: signature });

const newIdentity = schemaOf<NewIdentity>()(
  z.object({
    epoch,
    identity: z.object({ boxKey: key, signKey: key, signature: signature.nullable() }),
    holders: z.array(holder.extend({ sealed: sealedSeed })).max(MAX_DEVICES + 1),
    device: z.object({ publicKey: key, label }),
  }),
);

const newDevice = schemaOf<NewDevice>()(holder.extend({ label, proof: key.optional() }));

const newBackup = schemaOf<NewBackup>()(
  holder.extend({
    salt: bytes(16),
    cost: z.int().min(1).max(32),
    proof: key,
    half: key,
    sealedKey: bytes(48),
    parcels: z.array(z.object({ epoch, sealed: sealedSeed })).max(1000),
    oldProof: key.optional(),
  }),
);

const backupProof = schemaOf<BackupProof>()(z.object({ proof: key }));

export function keyRoutes(app: FastifyInstance, house: House) {
  const { store } = house;
  const askerOf = (request: FastifyRequest): Asker => ({
    userId: request.viewer.id,
    origin: originOf(request),
  });
  // The pass must have the form of a key, so a header of another length stops the request here.
  const callerOf = (request: FastifyRequest): Caller & Asker => ({
    ...askerOf(request),
    pass: read(key, request.headers[DEVICE_HEADER]),
    sessionToken: sessionTokenOf(house, request),
  });

  app.get(KEYS_PATH, async (request, reply) => {
    reply.header('cache-control', 'no-store');
    const caller = callerOf(request);
    // This comes before the keys are read, so the visit is stored and the cookie is on the reply
    // when the answer leaves.
    await noteMessages(store, caller, request, reply);
    return ownKeys(store, caller);
  });

  app.post(`${KEYS_PATH}/identities`, async (request) => {
    const next = read(newIdentity, request.body);
    // The body is read outside, so a malformed one opens no transaction.
    await store.transaction(() => renewIdentity(store, callerOf(request), next));
    return { ok: true };
  });

  app.post(`${KEYS_PATH}/devices`, async (request) => {
    await admitDevice(house, callerOf(request), read(newDevice, request.body));
    return { ok: true };
  });

  app.post(`${KEYS_PATH}/backup`, async (request) => {
    await setBackup(house, callerOf(request), read(newBackup, request.body));
    return { ok: true };
  });

  // A device can ask this without its header, as account, origin and proof are enough.
  app.post(`${KEYS_PATH}/backup/open`, async (request) =>
    openBackup(house, askerOf(request), read(backupProof, request.body).proof),
  );
}
