/*
 * Declares the tables behind push notifications, serves the routes by which an account's devices
 * are registered and removed, and starts a sweep that runs every minute. A registration stored
 * here is what the socket in the channel file looks up before it serves a device, so a device has
 * to register before it can listen. What waits for a device, and what it shows, hangs on that
 * registration by cascading foreign keys. Tokens have two routes and a table of their own, apart
 * from all this.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type {
  EmbeddedPushRegistration,
  PushChannel,
  PushConfig,
  PushDeviceRegistration,
} from '@/core/push/registration';
import { clock, MINUTE } from '../base/clock';
import { originOf } from '../base/gate';
import type { Area, House } from '../base/house';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { sessionTokenOf } from '../base/viewer';
import { channelRoutes, clearShades, endSignedOut } from './channel';
import { ringTable } from './ringing';

/**
 * Where an account's devices can be reached, and what they have yet to be told. A channel ends with the sign-in that
 * registered it. Tokens are kept for an operator with an account at the phone's push service; nothing is sent to them.
 */
const tables = `
  CREATE TABLE pushInstallation (
    installation TEXT PRIMARY KEY,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    endpoint TEXT NOT NULL,
    p256dh TEXT NOT NULL,
    auth TEXT NOT NULL,
    appVersion TEXT,
    session TEXT REFERENCES session (token) ON DELETE CASCADE,
    registeredAt TEXT
  );
  CREATE INDEX installationsOf ON pushInstallation (userId);
  CREATE TABLE pushWaiting (
    installation TEXT NOT NULL REFERENCES pushInstallation ON DELETE CASCADE,
    notificationId TEXT NOT NULL REFERENCES notification ON DELETE CASCADE,
    quiet INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (installation, notificationId)
  ) WITHOUT ROWID;
  CREATE INDEX waitingFor ON pushWaiting (notificationId);
  CREATE TABLE pushShown (
    installation TEXT NOT NULL REFERENCES pushInstallation ON DELETE CASCADE,
    slot TEXT NOT NULL,
    notificationId TEXT NOT NULL,
    PRIMARY KEY (installation, slot)
  ) WITHOUT ROWID;
  CREATE INDEX shownAs ON pushShown (notificationId);
  CREATE TABLE pushToken (
    token TEXT PRIMARY KEY,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    appVersion TEXT
  );
`;

/** Of one account. */
const MOST_DEVICES = 20;

/**
 * An empty string is refused here, so no device is kept under an empty key. The upper limit equals
 * that of the channel's frames: an installation or secret that registers also fits into a listen
 * frame.
 */
const text = z.string().min(1).max(2000);
const installationKey = schemaOf<PushChannel>()(z.object({ owner: text, installation: text }));
const installation = schemaOf<EmbeddedPushRegistration>()(
  installationKey.extend({
    endpoint: text,
    p256dh: text,
    auth: text,
    appVersion: text.optional(),
  }),
);
/**
 * The route that deletes a token reads its body with this as well, so the environment must be sent
 * there too, not only when registering.
 */
const device = schemaOf<PushDeviceRegistration>()(
  z.object({
    token: text,
    environment: z.literal('fcm'),
    appVersion: text.optional(),
  }),
);

/**
 * The routes that write take the account from the request's viewer. An owner named in a body is at
 * most compared with it, and never decides whose rows are touched.
 */
function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  channelRoutes(app, house);

  app.get(
    '/api/mobile/android-push',
    async (request): Promise<PushConfig> => ({ config: { embedded: true, origin: originOf(request) } }),
  );

  app.post('/api/mobile/android-push', async (request) => {
    const { id } = request.viewer;
    const given = read(installation, request.body);
    // Built here but run only in the condition below, once the owner has matched. An installation
    // that is already known is updated only if it belongs to the same account, and userId is not
    // among the columns set, so a row never changes hands. If B posts an installation that A
    // holds, the insert conflicts, the WHERE fails, no row changes, and the zero count leads to
    // the 409.
    const registration = sql`INSERT INTO pushInstallation
        (installation, userId, endpoint, p256dh, auth, appVersion, session, registeredAt)
      VALUES (${given.installation}, ${id}, ${given.endpoint}, ${given.p256dh}, ${given.auth}, ${given.appVersion},
        ${sessionTokenOf(house, request)}, ${clock.date()})
      ON CONFLICT DO UPDATE SET (endpoint, p256dh, auth, appVersion, session, registeredAt) =
        (excluded.endpoint, excluded.p256dh, excluded.auth, excluded.appVersion, excluded.session, excluded.registeredAt)
      WHERE userId = excluded.userId`;
    if (given.owner !== id || !(await store.run(registration))) {
      throw new Refusal(409, 'The notifications of this device belong to another account.');
    }
    // The app registers whenever it is opened, so those that go have not been in use for the longest time.
    await store.run(sql`DELETE FROM pushInstallation WHERE userId = ${id} AND installation NOT IN
      (SELECT installation FROM pushInstallation WHERE userId = ${id} ORDER BY registeredAt DESC LIMIT ${MOST_DEVICES})`);
    return { ok: true };
  });

  app.delete('/api/mobile/android-push', async (request) => {
    const { id } = request.viewer;
    const given = read(installationKey, request.body);
    // Bound to the viewer's own rows. One that is gone already, or belongs to somebody else,
    // matches nothing and is still answered with ok, so a device may repeat this.
    await store.run(
      sql`DELETE FROM pushInstallation WHERE installation = ${given.installation} AND userId = ${id}`,
    );
    return { ok: true };
  });

  app.post('/api/mobile/push-devices', async (request) => {
    const { id } = request.viewer;
    const { token, appVersion } = read(device, request.body);
    // A token follows the phone: whoever signs in on it last receives its notifications.
    await store.run(
      sql`INSERT OR REPLACE INTO pushToken (token, userId, appVersion) VALUES (${token}, ${id}, ${appVersion})`,
    );
    // The order relies on rowid, so this table cannot be made WITHOUT ROWID like its neighbours.
    // Replacing a token deletes its row and inserts a new one with a higher rowid, which makes a
    // token sent again the newest. With twenty tokens kept, a twenty-first pushes out the one that
    // was sent longest ago.
    await store.run(sql`DELETE FROM pushToken WHERE userId = ${id} AND token NOT IN
      (SELECT token FROM pushToken WHERE userId = ${id} ORDER BY rowid DESC LIMIT ${MOST_DEVICES})`);
    return { ok: true };
  });

  app.delete('/api/mobile/push-devices', async (request) => {
    const { id } = request.viewer;
    const { token } = read(device, request.body);
    // A token that has since moved to another account stays there: the former owner's request no
    // longer matches it.
    await store.run(sql`DELETE FROM pushToken WHERE token = ${token} AND userId = ${id}`);
    return { ok: true };
  });
}

export const push: Area = {
  tables: tables + ringTable,
  routes,
  // Sessions expire and birthdays end without any request to set off the work, so both are looked
  // for by the clock. A session that runs out just after one sweep has its sockets closed by the
  // next, about a minute later.
  start: (house) =>
    clock.every(MINUTE, async () => {
      await endSignedOut(house);
      await clearShades(house);
    }),
};
