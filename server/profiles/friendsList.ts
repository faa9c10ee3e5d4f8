/*
 * Serves the viewer's list of friends and takes the changes that are made from it. The GET gathers
 * friends, blocked people and the viewer's own friend code; the POST passes its body through the
 * schema first and then branches on the action. Both take the viewer's id from the request and key
 * their rows by it, so that a caller reads and changes what is their own.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { ListedPerson } from '@/media/friendChoice';
import type { FriendsAction, FriendsList } from '@/profile/profile';
import type { House } from '../base/house';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { unblock } from '../people/friends';
import { shownName } from '../people/names';
import { newFriendCode } from './relationships';
import { LISTED_PERSON } from './sections';

/**
 * A rotation names nobody, since it works on the viewer's own profile; the other three actions
 * need a userId.
 */
const friendsAction = schemaOf<FriendsAction>()(
  z.discriminatedUnion('action', [
    z.object({ action: z.enum(['star', 'unstar', 'unblock']), userId: z.string().max(160) }),
    z.object({ action: z.literal('rotateFriendCode') }),
  ]),
);

export function routes(app: FastifyInstance, { store }: House) {
  app.get('/api/mobile/friends', async (request): Promise<FriendsList> => {
    const { id } = request.viewer;
    // By name alone: a row must not jump away from under the finger that stars it.
    const friends = await store.all<ListedPerson & { starred: number }>(
      sql`SELECT ${LISTED_PERSON}, innerCircle AS starred FROM friendship JOIN user ON user.id = friendId
        WHERE userId = ${id} AND NOT restricted ORDER BY ${shownName} COLLATE NOCASE`,
    );
    // A missing profile row counts like a null code: the viewer is then no public figure.
    const own = await store.get<{ friendCode: string | null }>(
      sql`SELECT friendCode FROM profile WHERE userId = ${id}`,
    );
    return {
      friends: friends.map((friend) => ({ ...friend, starred: friend.starred === 1 })),
      blocked: await store.all(sql`SELECT user.id, ${shownName} AS name
        FROM block JOIN user ON user.id = blockedId WHERE userId = ${id} ORDER BY 2`),
      circleOn: true,
      isPublicFigure: Boolean(own?.friendCode),
      friendCode: own?.friendCode,
    };
  });

  app.post('/api/mobile/friends', async (request) => {
    const { id } = request.viewer;
    const asked = read(friendsAction, request.body);
    if (asked.action === 'rotateFriendCode') {
      // The condition on the old code keeps a rotation from giving a first code to somebody who
      // has none.
      const changed = await store.run(
        sql`UPDATE profile SET friendCode = ${newFriendCode()} WHERE userId = ${id} AND friendCode IS NOT NULL`,
      );
      if (!changed) throw new Refusal(422, 'Only public figures have a friend code.');
    } else if (asked.action === 'unblock') {
      await unblock(store, id, asked.userId);
    } else {
      // Without a friendship no row matches, which ends in the refusal. Starring a friend twice
      // still matches their row.
      const changed = await store.run(sql`UPDATE friendship SET innerCircle = ${asked.action === 'star'}
        WHERE userId = ${id} AND friendId = ${asked.userId}`);
      if (!changed) throw new Refusal(422, 'Your Inner Circle is for friends only.');
    }
    return { ok: true };
  });
}
