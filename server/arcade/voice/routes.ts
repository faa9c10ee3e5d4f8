/*
 * Lets the players of a table into its voice chat and changes who is heard there. A seated player
 * first asks for a token, which is kept as a grant under the user's id, and then opens the socket
 * with that token alone. The socket route uses the grant up, looks at the table again and hands
 * the guest on to `admit`. Modes, hushes and mutes are written to the table by `changeTable`,
 * while the state of a microphone goes to the caller by `changeCaller`.
 */
import { randomBytes } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { ROOMS, type SentVoice, type VoiceGrant } from '@/android/arcade/table/room';
import { clock, SECOND } from '../../base/clock';
import { originOf, PUBLIC } from '../../base/gate';
import { type House, perHouse } from '../../base/house';
import { Refusal, read } from '../../base/refusal';
import { schemaOf } from '../../base/schema';
import { sql } from '../../base/sql';
import { hiddenFrom } from '../../people/blocks';
import { changeTable, lookAtTable } from '../keeper';
import { requireSeat } from '../lobby';
import type { AtTable } from '../rooms';
import { admit, changeCaller, type Guest } from './calls';
import { iceServersFor } from './iceServers';
import { voiceOf } from './voiceRooms';

const SOCKET_PATH = '/api/mobile/arcade/voice';
const GRANT_LIFE = 30 * SECOND;
const NOT_ADMITTED = 4401;

/**
 * The first shape that fits wins and other keys are dropped, so a body with both `mode` and
 * `micMuted` is read as a mode.
 */
const report = schemaOf<SentVoice>()(
  z.union([z.object({ mode: z.enum(['team', 'all']) }), z.object({ micMuted: z.boolean() })]),
);
const muting = z.object({ userId: z.string().max(64), muted: z.boolean() });

interface Grant {
  token: string;
  tableId: string;
  guest: Guest;
  until: number;
}

/** By user: a new grant takes the place of one that was not used. */
const grantsOf = perHouse(() => new Map<string, Grant>());

/** A token opens the socket once. */
function takeGrant(house: House, token: unknown): Grant | undefined {
  // No `await` stands between finding a grant and deleting it, so two sockets with one token
  // cannot both get it. Expired grants go first, which keeps a late token from being found.
  const grants = grantsOf(house);
  for (const [userId, { until }] of grants) if (until < clock.now()) grants.delete(userId);
  const grant = [...grants.values()].find((held) => held.token === token);
  if (grant) grants.delete(grant.guest.userId);
  return grant;
}

export function routes(app: FastifyInstance, house: House) {
  app.post<AtTable>(`${ROOMS}/:id/voice/token`, async (request): Promise<VoiceGrant> => {
    const { viewer } = request;
    const table = await lookAtTable(house, request.params.id);
    const { name } = requireSeat(table, viewer);
    const voice = voiceOf(table, viewer.id);
    if (!voice) return { configured: false };
    const hidden = await house.store.all<{ id: string }>(
      sql`SELECT id FROM user WHERE id IN ${hiddenFrom(viewer.id)}`,
    );
    // Read when the token is made and carried in the grant: a block made between token and socket
    // is not in this list.
    const hiddenIds = hidden.map(({ id }) => id);
    const iceServers = iceServersFor(viewer.id, house.ice);
    const guest = { userId: viewer.id, name, hiddenIds, iceServers, request };
    const token = randomBytes(24).toString('base64url');
    grantsOf(house).set(viewer.id, { token, tableId: table.id, guest, until: clock.now() + GRANT_LIFE });
    // Only the start is replaced, so `https` keeps its last letter and becomes `wss`.
    const url = originOf(request).replace(/^http/, 'ws') + SOCKET_PATH;
    return { configured: true, url, token, roomName: voice.roomName };
  });

  // The grant stands in for the sign-in.
  app.get<{ Querystring: { token?: string } }>(
    SOCKET_PATH,
    { ...PUBLIC, websocket: true },
    async (socket, { query }) => {
      const grant = takeGrant(house, query.token);
      // A table that cannot be looked up counts as none, so the socket is closed below instead of
      // the handler failing. The seat is checked anew as well, since it may have been lost after
      // the token was given.
      const table = grant && (await lookAtTable(house, grant.tableId).catch(() => undefined));
      if (!grant || !table || !voiceOf(table, grant.guest.userId)) socket.close(NOT_ADMITTED);
      else if (socket.readyState === socket.OPEN) admit(house, table, grant.guest, socket);
    },
  );

  app.post<AtTable>(`${ROOMS}/:id/voice/mode`, async ({ viewer, params, body }) => {
    const told = read(report, body);
    if ('micMuted' in told) {
      const table = await lookAtTable(house, params.id);
      requireSeat(table, viewer);
      // Switching the microphone on lifts the player's own hush. Switching it off leaves the hush
      // as it is, and without a hush the table is not written at all.
      if (!told.micMuted && table.hushedIds?.includes(viewer.id))
        await changeTable(house, table.id, (held) => {
          held.hushedIds = held.hushedIds?.filter((id) => id !== viewer.id);
        });
      changeCaller(house, table.id, viewer.id, (caller) => Object.assign(caller, told));
    } else {
      await changeTable(house, params.id, (table) => {
        // Checked inside the change, on the very table that is about to be changed. Both refusals
        // come before the first assignment.
        const sitter = requireSeat(table, viewer);
        if (told.mode === 'team' && !table.teamMode) throw new Refusal(409, 'This table has no teams.');
        sitter.voiceMode = told.mode;
        sitter.unnoticed = (sitter.unnoticed ?? 0) + 1;
      });
    }
    return { ok: true };
  });

  app.post<AtTable>(`${ROOMS}/:id/voice/mute`, async ({ viewer, params, body }) => {
    if (!viewer.isAdmin) throw new Refusal(403, 'Only moderators can mute a player.');
    const { userId, muted } = read(muting, body);
    await changeTable(house, params.id, (table) => {
      // Taken out first and then added again, so muting somebody twice leaves one entry: with `a`
      // and `b` muted, muting `a` gives `b`, `a`.
      const others = table.mutedIds?.filter((id) => id !== userId) ?? [];
      table.mutedIds = muted ? [...others, userId] : others;
    });
    return { ok: true };
  });
}
