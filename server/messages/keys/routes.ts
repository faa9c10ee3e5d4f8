import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { DEVICE_HEADER, KEYS_PATH } from '@/messages/engine/protocol';
import type { House } from '../../base/house';
import { read } from '../../base/refusal';
import { sessionTokenOf } from '../../base/viewer';
import { openBackup, setBackup } from './backup';
import { addDevice, type Caller, MAX_DEVICES, ownKeys, renewIdentity } from './devices';
import { requireVouch } from './holders';

/** So many bytes, as base64. */
export const bytes = (count: number) => z.base64().length(Math.ceil(count / 3) * 4);

const key = bytes(32);
const signature = bytes(64);
const sealedSeed = bytes(80);
const epoch = z.int().min(0);
const label = z.string().trim().min(1).max(60);
const holder = z.object({ publicKey: key, vouch: signature });

const newIdentity = z.object({
  epoch,
  identity: z.object({ boxKey: key, signKey: key, signature: signature.nullable() }),
  holders: z.array(holder.extend({ sealed: sealedSeed })).max(MAX_DEVICES + 1),
  device: z.object({ publicKey: key, label }),
});

const newBackup = holder.extend({
  salt: bytes(16),
  cost: z.int().min(1).max(32),
  proof: key,
  half: key,
  sealedKey: bytes(48),
  parcels: z.array(z.object({ epoch, sealed: sealedSeed })).max(1000),
  oldProof: key.optional(),
});

const callerOf = (request: FastifyRequest): Caller => ({
  userId: request.viewer.id,
  pass: read(key, request.headers[DEVICE_HEADER]),
});

export function keyRoutes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get(KEYS_PATH, async (request, reply) => {
    reply.header('cache-control', 'no-store');
    return ownKeys(store, callerOf(request));
  });

  app.post(`${KEYS_PATH}/identities`, async (request) => {
    const next = read(newIdentity, request.body);
    await store.transaction(() =>
      renewIdentity(store, callerOf(request), next, sessionTokenOf(house, request)),
    );
    return { ok: true };
  });

  app.post(`${KEYS_PATH}/devices`, async (request) => {
    const device = read(holder.extend({ label }), request.body);
    await store.transaction(async () => {
      await requireVouch(store, request.viewer.id, device);
      await addDevice(store, callerOf(request), device);
    });
    return { ok: true };
  });

  app.post(`${KEYS_PATH}/backup`, async (request) => {
    await setBackup(store, request.viewer.id, read(newBackup, request.body));
    return { ok: true };
  });

  app.post(`${KEYS_PATH}/backup/open`, async (request) =>
    openBackup(store, request.viewer.id, read(z.object({ proof: key }), request.body).proof),
  );
}
