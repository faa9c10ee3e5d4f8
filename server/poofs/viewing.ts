import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { REACTIONS } from '@/design/icons/reactions';
import { CAPTURE_KINDS } from '@/media/protected/captureKinds';
import { BOOF_REPORT_REASONS, BOOFS, type BoofDeeds, viewTime } from '@/poofs/boof';
import { clock, HOUR, MINUTE } from '../base/clock';
import type { House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { sendFile, sendPreview } from '../files/handOut';
import { notify, toldOf, withdraw } from '../notifications/notify';
import { tellOfReport } from '../support/reports';
import {
  boofFor,
  boofShownTo,
  findBoof,
  hasSeen,
  markSeen,
  removeBoofs,
  type ShownBoof,
  vanished,
} from './boofs';
import { activityOf, trayOf } from './views';

export interface BoofPath {
  Params: { id: string };
  Querystring: { variant?: string };
}

/** A photo that has come into sight counts as seen so long after its own time, should nothing more be heard of it. */
const GRACE = MINUTE;
/** So long after its download the author is told, whatever the app says of it. */
const PATIENCE = HOUR;

const reacted = schemaOf<BoofDeeds['react']>()(z.object({ reaction: z.enum([...REACTIONS, '']) }));
const captured = schemaOf<BoofDeeds['capture']>()(z.object({ kind: z.enum(CAPTURE_KINDS) }));
const reported = schemaOf<BoofDeeds['report']>()(z.object({ reason: z.enum(BOOF_REPORT_REASONS) }));

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get(BOOFS, ({ viewer }) => trayOf(store, viewer));

  app.get<BoofPath>(`${BOOFS}/:id/photo`, async ({ viewer, params, query }, reply) => {
    const isPreview = query.variant === 'preview';
    const photo = await store.transaction(async () => {
      const boof = await findBoof(store, viewer, params.id);
      // Only of one that was seen the app says that this was its one time, and that replies stay open.
      if (!boof) throw vanished(404);
      if (await hasSeen(store, viewer.id, boof.id)) throw vanished();
      if (!isPreview && boof.authorId !== viewer.id) {
        await markSeen(store, boof.id, viewer.id, new Date(clock.now() + PATIENCE), false);
      }
      return boof.photo;
    });
    return (isPreview ? sendPreview : sendFile)(reply.header('x-zemb-viewer', viewer.username), house, photo);
  });

  /** Something that a viewer does with a Poof. Done by its author, it changes nothing. */
  function viewersDeed<Found extends ShownBoof>(
    name: string,
    find: (...which: Parameters<typeof findBoof>) => Promise<Found | undefined>,
    work: (boof: Found, userId: string, request: FastifyRequest) => Promise<unknown>,
  ) {
    app.post<BoofPath>(`${BOOFS}/:id/${name}`, (request) =>
      store.transaction(async () => {
        const { viewer, params } = request;
        const boof = await find(store, viewer, params.id);
        if (boof && boof.authorId !== viewer.id) await work(boof, viewer.id, request);
        return { ok: true };
      }),
    );
  }
  const toAuthor = ({ id, authorId }: ShownBoof, actorId: string) => ({
    actorId,
    about: id,
    to: authorId,
    link: `/boofs/${id}` as const,
  });

  // A Poof may end while somebody looks at it. That it was seen is then no matter any more, and no failure.
  viewersDeed('begin', findBoof, (boof, userId) =>
    markSeen(store, boof.id, userId, new Date(clock.now() + viewTime(boof) + GRACE)),
  );
  viewersDeed('consume', findBoof, ({ id }, userId) => markSeen(store, id, userId, clock.date()));

  // Sent again after a lost answer, it must not undo what another device has chosen since.
  viewersDeed('react', boofFor, (boof, userId, request) =>
    once(store, attemptOf(request, 'boofReaction', request.body), async () => {
      const { reaction } = read(reacted, request.body);
      const deed = { type: 'boof_reaction', ...toAuthor(boof, userId) } as const;
      await store.run(sql`DELETE FROM boofReaction WHERE boofId = ${boof.id} AND userId = ${userId}`);
      if (!reaction) return withdraw(house, deed);
      await store.run(
        sql`INSERT INTO boofReaction (boofId, userId, kind) VALUES (${boof.id}, ${userId}, ${reaction})`,
      );
      await notify(house, deed);
    }),
  );

  // These two may come late: after the two have parted, or once the Poof has gone.
  viewersDeed('capture', boofShownTo, async (boof, userId, { body }) => {
    const { kind } = read(captured, body);
    const deed = { type: 'boof_capture', ...toAuthor(boof, userId) } as const;
    const isFirst = await store.run(sql`INSERT OR IGNORE INTO boofCapture (boofId, userId, kind)
      SELECT id, ${userId}, ${kind} FROM boof WHERE id = ${boof.id}`);
    // Of one that has gone only the entry is left: sent again after a lost answer, it is no second capture.
    if (isFirst || (await toldOf(store, deed)).length === 0) await notify(house, deed);
  });

  viewersDeed('report', boofShownTo, async ({ id, authorId, caption }, userId, { body }) => {
    const { reason } = read(reported, body);
    await store.run(sql`INSERT OR IGNORE INTO boofReport (boofId, userId, reportedId, reason, caption, createdAt)
      VALUES (${id}, ${userId}, ${authorId}, ${reason}, ${caption}, ${clock.date()})`);
    await tellOfReport(house, userId, { reason, userId: authorId, about: `boofs/${id}` });
  });

  async function checkAuthor(viewer: Viewer, boofId: string) {
    const { authorId } = await boofFor(store, viewer, boofId);
    if (authorId !== viewer.id) throw new Refusal(403, 'This Poof is not yours.');
  }

  app.get<BoofPath>(`${BOOFS}/:id/activity`, async ({ viewer, params }) => {
    await checkAuthor(viewer, params.id);
    return activityOf(store, params.id, viewer.id);
  });

  app.delete<BoofPath>(`${BOOFS}/:id`, async ({ viewer, params }) => {
    await checkAuthor(viewer, params.id);
    await removeBoofs(house, sql`boof.id = ${params.id}`);
    return { ok: true };
  });
}
