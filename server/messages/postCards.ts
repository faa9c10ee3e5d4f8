// A post travels in a message as a card. The server signs it, so that the reader can tell it from a made-up one.
import { createHmac } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { PostCardData } from '@/messages/state/records';
import type { House } from '../base/house';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { isSameSecret } from '../base/viewer';
import { hiddenFrom } from '../people/blocks';
import { isForAllFriends, visibleTo } from '../timeline/access';
import { postIsGone } from '../timeline/posts';

type Unsigned = Omit<PostCardData, 'sig' | 'username'> & { username?: string | null };

/** Its author may send a post to anybody. What a friend passes on reaches others for as long as it is for all friends. */
type Sender = 'author' | 'friend';
const SIGNED_AS: Record<Sender, string> = { author: 'post card', friend: 'passed on' };

/** Readers cut every field to these lengths before they ask, so the cut values are what is signed. */
export function signPostCard({ secret }: House, post: Unsigned, sender: Sender): PostCardData {
  const card = {
    postId: post.postId.slice(0, 80),
    authorId: post.authorId.slice(0, 80),
    name: post.name.slice(0, 200),
    username: (post.username ?? '').slice(0, 80),
    text: post.text.slice(0, 2000),
    createdAt: post.createdAt.slice(0, 40),
  };
  return {
    ...card,
    sig: createHmac('sha256', secret)
      .update(JSON.stringify([SIGNED_AS[sender], card]))
      .digest('base64url'),
  };
}

const cardShape = schemaOf<PostCardData>()(
  z.object({
    postId: z.string().max(80),
    authorId: z.string().max(80),
    name: z.string().max(200),
    username: z.string().max(80).nullish(),
    text: z.string().max(2000),
    createdAt: z.string().max(40),
    sig: z.string().max(100),
  }),
);

export function postCardRoutes(app: FastifyInstance, house: House) {
  app.post('/api/mobile/posts/rezemb-card', async ({ viewer, body }) => {
    const card = read(cardShape, body);
    const isSentBy = (sender: Sender) => isSameSecret(card.sig, signPostCard(house, card, sender).sig);
    const isPassedOn = isSentBy('friend');
    const genuine = isPassedOn || isSentBy('author');
    const stands = sql`SELECT 1 FROM post
      WHERE post.id = ${card.postId} AND deletedAt IS NULL AND authorId NOT IN ${hiddenFrom(viewer.id)}
        AND (${!isPassedOn} OR ${isForAllFriends(sql`post`)} OR ${visibleTo(viewer)})`;
    if (genuine && !(await house.store.get(stands))) throw postIsGone();
    return { genuine };
  });
}
