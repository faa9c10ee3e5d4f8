// Tells the open apps of a person that there is something new. What it is they ask for, if they show it.
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { WebSocket } from 'ws';
import { z } from 'zod';
import {
  NEWS_PATH,
  type NewsAnswer,
  type NewsFrame,
  type NewsKind,
  type SentSight,
} from '@/core/news/frames';
import type { NotificationType } from '@/inbox/notification';
import { clock } from '../base/clock';
import { keepBeating } from '../base/hearing';
import { type House, perHouse } from '../base/house';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { anyOf, sql } from '../base/sql';
import { sessionTokenOf, signedIn, type Viewer } from '../base/viewer';
import { noteOpening } from '../messages/keys/openings';
import { clearShades } from '../push/channel';
import { entriesFor, seenUntil } from './entries';

/** Until when somebody has looked at the inbox: what is older is no news, though it may be unread. */
export const newsTables = `
  CREATE TABLE inboxSeen (
    userId TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE,
    until TEXT NOT NULL
  ) WITHOUT ROWID;
`;

const sight = schemaOf<SentSight>()(
  z.object({ postId: z.string().max(80).optional(), link: z.string().max(300).optional() }),
);

/** What else happens to a post is told by the inbox alone, such as who has taken a screenshot. */
const SHOWN_BY_POST: NotificationType[] = ['reaction', 'comment', 'mention', 'tag', 'post_alert'];

/** What its page shows: all of it, and the words of the thread's other parts. */
const shownWith = (postId: string) => sql`(type IN ${anyOf(SHOWN_BY_POST)} AND (postId = ${postId}
  OR type != 'reaction' AND commentId IS NULL
    AND postId IN (SELECT part.id FROM post JOIN post AS part USING (chainId) WHERE post.id = ${postId})))`;

/** More devices and tabs than anybody looks at. */
const MOST_LINES = 20;

/** By person, each with the request that opened it. */
const linesOf = perHouse(() => new Map<string, Map<WebSocket, FastifyRequest>>());

/** The sign-ins with which somebody has the app in front of them, on whichever devices. */
export const openApps = (house: House, id: string): (string | undefined)[] =>
  [...(linesOf(house).get(id)?.values() ?? [])].map((request) => sessionTokenOf(house, request));

/**
 * Signals carry nothing, so whoever hears one learns no more than they may. A line whose sign-in has ended hears none:
 * it would still tell when somebody is written to, and when they read.
 */
export function signalNews(house: House, kind: NewsKind, to: string[]): void {
  const frame = JSON.stringify({ kind } satisfies NewsFrame);
  house.store.afterCommit(() => {
    for (const id of to) {
      for (const [socket, request] of linesOf(house).get(id) ?? [])
        signedIn(house, request).then(
          () => socket.send(frame),
          () => socket.terminate(),
        );
      if (kind === 'inbox' || kind === 'seen') clearShades(house, id).catch(() => {});
    }
  });
}

/**
 * A page that lies open shows what it has until it asks for something. Without its line it does, and hears that its sign-in
 * has ended.
 */
export function endSignedOut(house: House): void {
  for (const [socket, request] of [...linesOf(house).values()].flatMap((own) => [...own]))
    signedIn(house, request).catch(() => socket.terminate());
}

function serve(house: House, socket: WebSocket, request: FastifyRequest) {
  const { id } = request.viewer;
  const lines = linesOf(house);
  const own = lines.get(id) ?? new Map();
  lines.set(id, own.set(socket, request));
  if (own.size > MOST_LINES) [...own.keys()][0].terminate();
  keepBeating(socket);
  socket.on('close', () => {
    own.delete(socket);
    if (own.size === 0 && lines.get(id) === own) lines.delete(id);
  });
}

async function newsFor(house: House, viewer: Viewer): Promise<NewsAnswer> {
  const isNew = sql`notification.read = 0 AND notification.type != 'table_nudge' AND notification.createdAt >
    ${seenUntil(viewer.id)}`;
  const [newest] = await entriesFor(house, viewer, isNew, 1);
  return { newest: newest?.id ?? null };
}

export function newsRoutes(app: FastifyInstance, house: House) {
  app.route({
    method: 'GET',
    url: NEWS_PATH,
    // The app asks each time that it comes to the front.
    handler: async (request) => {
      await noteOpening(house.store, request.viewer.id, request);
      return newsFor(house, request.viewer);
    },
    wsHandler: (socket, request) => serve(house, socket, request),
  });

  app.post(NEWS_PATH, async ({ viewer, body }) => {
    const { postId, link } = read(sight, body ?? {});
    if (postId || link) {
      const isShown = postId ? shownWith(postId) : sql`link = ${link}`;
      const met = await house.store.run(
        sql`UPDATE notification SET read = 1 WHERE userId = ${viewer.id} AND read = 0 AND ${isShown}`,
      );
      if (met) signalNews(house, 'inbox', [viewer.id]);
      return { ok: true };
    }
    await house.store.run(sql`INSERT INTO inboxSeen (userId, until) VALUES (${viewer.id}, ${clock.date()})
      ON CONFLICT DO UPDATE SET until = excluded.until`);
    signalNews(house, 'seen', [viewer.id]);
    return { ok: true };
  });
}
