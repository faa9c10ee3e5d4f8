/*
 * Joins the parts of messaging into one Area: the tables, the file source, the routes, the demo's
 * conversations and the routes for tests. The demo and the test route for conversations both store
 * theirs through writeConversation. The Area itself holds no state; its functions work on the
 * house that they are given.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { PostCardData } from '@/messages/state/records';
import type { Area, DemoIds, House } from '../base/house';
import { read } from '../base/refusal';
import { sql } from '../base/sql';
import { shownName } from '../people/names';
import { messageFiles } from './attachments';
import { conversationTables } from './conversations';
import { demoConversations } from './demo/conversations';
import { longHeldDevice } from './demo/keys';
import type { Conversation } from './demo/script';
import { writeConversation } from './demo/write';
import { keyRoutes } from './keys/routes';
import { keyTables } from './keys/tables';
import { messageTables } from './messages';
import { postCardRoutes, signPostCard } from './postCards';
import { realtimeRoutes } from './realtime';
import { messageRoutes } from './routes';

/**
 * Needs maya_rose to have a post with text for friends or everyone, and an arcade table still in
 * the lobby, for the scripts refer to both. The conversations are then written one after another.
 */
async function demo(house: House, ids: DemoIds) {
  const post =
    await house.store.get<PostCardData>(sql`SELECT post.id AS postId, authorId, ${shownName} AS name,
      username, body AS text, post.createdAt
    FROM post JOIN user ON user.id = authorId
    WHERE authorId = ${ids.maya_rose} AND kind = 'post' AND body <> '' AND audience IN ('friends', 'everyone')
    ORDER BY post.createdAt LIMIT 1`);
  // Without a table in the lobby there is no row, and reading its id below throws.
  const table = await house.store.get<{ id: string }>(
    sql`SELECT id FROM arcadeTable WHERE hostId = ${ids.maya_rose} AND status = 'lobby'`,
  );
  for (const conversation of demoConversations(signPostCard(house, post!, 'author'), table!.id))
    await writeConversation(house, conversation);
}

function testRoutes(door: FastifyInstance, house: House) {
  const { store } = house;

  door.post('/message-device', (request) => {
    const { username } = read(z.object({ username: z.string() }), request.body);
    return store.transaction(() => longHeldDevice(store, username));
  });

  // In one transaction, so a script that fails halfway leaves no half-written conversation behind.
  door.post('/conversation', async (request) => ({
    threadId: await store.transaction(() => writeConversation(house, request.body as Conversation)),
  }));
}

export const messages: Area = {
  tables: keyTables + conversationTables + messageTables,
  files: [messageFiles],
  routes(app, house) {
    keyRoutes(app, house);
    messageRoutes(app, house);
    realtimeRoutes(app, house);
    postCardRoutes(app, house);
  },
  demo,
  testRoutes,
};
