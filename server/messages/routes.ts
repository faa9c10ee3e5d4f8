/*
 * Answers the HTTP requests about conversations: it checks the shape of what came in, finds the
 * viewer's membership and hands both to the functions that do the work. Requests under one
 * conversation go through own, which ties the id in the path to the viewer. Those that answer with
 * a bare ok go through changing, which runs check and change in one transaction and then signals
 * the viewer's inbox. Sending opens its own transaction because its answer carries more, and
 * opening a group goes through once, so that a repeated request can be recognized.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { english } from '@/design/sentence';
import type { Delivery, SentRoom } from '@/messages/engine/protocol';
import {
  type ChangedMessages,
  type ChatThread,
  KNOWN_HEADER,
  type SentGroup,
  type Unchanged,
} from '@/messages/state/records';
import { countTry } from '../account/tries';
import type { House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { receiveFile } from '../files/receive';
import { signalNews } from '../notifications/news';
import { act, remove, threadAction } from './actions';
import { MAX_ATTACHMENT_BYTES } from './attachments';
import {
  MAX_MEMBERS,
  type Membership,
  membership,
  openDirect,
  openGroup,
  requireUnblocked,
} from './conversations';
import { hashOf } from './keys/holders';
import { editMessage, movingMessage, sendMessage } from './messages';
import { changedSince, conversationList, membersWithKeys, threadPage } from './views';

const LIST = '/api/mobile/messages';
const THREAD = `${LIST}/:id`;

const id = z.string().min(1).max(80);
const room = schemaOf<SentRoom>()(z.object({ userId: id }));
/**
 * One less than MAX_MEMBERS, because the viewer is handed to openGroup separately and is not in
 * the list.
 */
const group = schemaOf<SentGroup>()(
  z.object({
    userIds: z
      .array(id)
      .max(MAX_MEMBERS - 1, english('A group has up to {count} people.', { count: MAX_MEMBERS })),
  }),
);
const page = z.object({ beforeId: id.optional(), unread: z.literal('1').optional() });
const delivery = schemaOf<Delivery>()(
  z.object({
    ciphertext: z.string().max(64_000, 'This message is too long.'),
    quiet: z.boolean().optional(),
    fileAddress: z.string().max(200).optional(),
    moves: id.optional(),
  }),
);

export function messageRoutes(app: FastifyInstance, house: House) {
  const { store } = house;

  const own = (request: FastifyRequest) =>
    membership(store, request.viewer.id, read(z.object({ id }), request.params).id);

  /** A route that changes a conversation, with nobody between the check of the member and the change. */
  const changing =
    (change: (own: Membership, body: unknown) => Promise<unknown>) => async (request: FastifyRequest) => {
      // The body is passed on unread, so each route applies its own schema. When a check or the
      // change throws, the signal below is not reached.
      await store.transaction(async () => change(await own(request), request.body));
      // Their other devices list it as it now is.
      signalNews(house, 'inbox', [request.viewer.id]);
      return { ok: true };
    };

  app.get(LIST, (request) => conversationList(store, request.viewer.id));

  app.post(`${LIST}/direct`, async (request) => ({
    threadId: await openDirect(store, request.viewer.id, read(room, request.body).userId),
  }));

  app.post(`${LIST}/groups`, async (request) => {
    const { userIds } = read(group, request.body);
    const threadId = await once<string>(
      store,
      attemptOf(request, 'group', userIds.toSorted()),
      async (earlier) => {
        // Only a first attempt uses up a try; replacing the group of an earlier one does not.
        if (!earlier) countTry(house, request.viewer.id, 'group');
        // The same group with other people, unless somebody has written in it.
        await store.run(sql`DELETE FROM conversation WHERE id = ${earlier}
        AND NOT EXISTS (SELECT 1 FROM message WHERE conversationId = conversation.id)`);
        return openGroup(store, request.viewer.id, userIds);
      },
    );
    return { threadId };
  });

  app.get(THREAD, async (request): Promise<ChatThread | Unchanged> => {
    const { beforeId, unread } = read(page, request.query);
    // Only the newest page, asked for without `unread=1`, counts as read. `?beforeId=m7` fetches
    // older messages and leaves isRead false.
    const answer = await threadPage(house, await own(request), { beforeId, isRead: !beforeId && !unread });
    // The hash is taken before mark is added, so equal answers give equal marks. threadPage runs
    // in full either way: a known mark spares the transfer, not the work.
    const mark = hashOf(JSON.stringify(answer));
    return request.headers[KNOWN_HEADER] === mark ? { unchanged: true } : { ...answer, mark };
  });

  app.post(
    THREAD,
    changing((own, body) => act(house, own, read(threadAction, body))),
  );
  app.delete(
    THREAD,
    changing((own) => remove(house, own)),
  );

  app.get(`${THREAD}/changes`, async (request): Promise<ChangedMessages> => {
    // Query values are text: `12` becomes 12, while a missing value becomes NaN and is refused.
    const { since } = read(z.object({ since: z.coerce.number().int().min(0) }), request.query);
    return changedSince(store, await own(request), since);
  });
  app.get(`${THREAD}/keys`, async (request) => ({
    members: await membersWithKeys(store, await own(request)),
  }));
  app.post(`${THREAD}/messages`, async (request) => {
    // The look for a message already held, the retiring of older live positions and the insert
    // belong together, so all of sendMessage runs in the transaction.
    const send = async () => sendMessage(house, await own(request), read(delivery, request.body));
    return { ok: true, ...(await store.transaction(send)) };
  });
  app.get(`${THREAD}/messages/:messageId`, async (request) =>
    movingMessage(store, await own(request), read(z.object({ messageId: id }), request.params).messageId),
  );
  app.put(
    `${THREAD}/messages`,
    changing((own, body) => editMessage(house, own, read(delivery, body).ciphertext)),
  );

  app.post(`${THREAD}/files`, async (request) => {
    // Asked before the file is received, so that a blocked member's upload is not taken in first.
    requireUnblocked(await own(request));
    return { url: (await receiveFile(request, house, 'sealed', MAX_ATTACHMENT_BYTES)).url };
  });
}
