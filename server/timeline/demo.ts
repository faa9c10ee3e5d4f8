/*
 * Fills a house with demo people's posts, threads, comments and reactions, all dated backwards
 * from the present. The choir is created first, since the posts name people by username and need
 * their ids. The inner functions of `seedPosts` only collect statements in one shared list, which
 * a single batch then writes.
 */
import { clock, HOUR, MINUTE } from '../base/clock';
import type { DemoIds, House } from '../base/house';
import { type Sql, sql } from '../base/sql';
import { newId } from '../base/store';
import { createPerson, DEMO_PEOPLE, demoBirthday } from '../demo/people';
import { befriend } from '../people/friends';
import {
  DEMO_CHOIR,
  DEMO_FLOCK,
  DEMO_POSTS,
  DEMO_REZEMB,
  type DemoComment,
  type DemoPost,
} from './demoPosts';
import { type PostDetails, postStatements } from './posts';

export async function seedTimeline(house: House, people: DemoIds): Promise<void> {
  // A copy takes the choir's ids, so the caller's map stays as it was.
  const ids = { ...people };
  for (const [index, singer] of DEMO_CHOIR.entries()) {
    // Counting on from the demo people gives no singer an index that one of them has.
    const birthDate = demoBirthday(DEMO_PEOPLE.length + index);
    ids[singer.username] = await createPerson(house, { ...singer, homeCity: 'Berlin', birthDate });
    await befriend(house.store, ids[singer.username], ids[DEMO_FLOCK.by]);
  }
  await seedPosts(house, ids, [...DEMO_POSTS, DEMO_FLOCK]);
}

export async function seedPosts(house: House, ids: DemoIds, written: DemoPost[]): Promise<void> {
  const now = clock.now();
  const statements: Sql[] = [];

  const comment = (
    postId: string,
    { by, text, answers = [] }: DemoComment,
    at: number,
    parent?: string,
  ): number => {
    const id = newId();
    statements.push(sql`INSERT INTO comment (id, postId, userId, body, createdAt, parentCommentId, replyToCommentId)
      VALUES (${id}, ${postId}, ${ids[by]}, ${text}, ${new Date(at)}, ${parent}, ${parent})`);
    // Returns the time of the last answer, however deep, or `at` without answers, so the next
    // comment can follow the whole thread.
    return answers.reduce((last, answer) => comment(postId, answer, last + MINUTE, id), at);
  };

  const post = (demo: DemoPost, rezembOf?: string): string => {
    const id = newId();
    const at = now - demo.ago * HOUR;
    const idsOf = (usernames: string[] = []) => usernames.map((username) => ids[username]);
    const shared = { authorId: ids[demo.by], audience: demo.audience };
    const details: PostDetails = {
      ...demo.details,
      taggedUserIds: idsOf(demo.tagged),
      friendId: demo.friend && ids[demo.friend],
    };
    statements.push(
      ...postStatements(
        {
          ...shared,
          kind: demo.kind ?? 'post',
          body: demo.text,
          recipientIds: idsOf(demo.readers),
          createdAt: new Date(at),
          isBroadcast: demo.broadcast,
          rezembOf,
          details,
        },
        id,
      ),
    );
    // Later parts carry the first one's id as `chainId` and stand a minute apart, which keeps
    // their order.
    for (const [index, body] of (demo.more ?? []).entries()) {
      const createdAt = new Date(at + (index + 1) * MINUTE);
      statements.push(...postStatements({ ...shared, kind: 'post', body, chainId: id, createdAt }));
    }
    // People answer while the post is young, and never after the present moment.
    const pace = Math.min(7 * MINUTE, (now - at) / 12);
    // A post 12 minutes old has a pace of one minute: two comments land at minutes 1 and 2, and an
    // answer to the second at minute 3.
    (demo.comments ?? []).reduce((last, each) => comment(id, each, last + pace), at);
    for (const [kind, usernames] of Object.entries(demo.reactions ?? {})) {
      for (const [index, userId] of idsOf(usernames).entries()) {
        const when = new Date(at + (index + 1) * pace);
        statements.push(
          sql`INSERT INTO reaction (postId, userId, kind, createdAt) VALUES (${id}, ${userId}, ${kind}, ${when})`,
          sql`INSERT INTO seen (postId, userId, at) VALUES (${id}, ${userId}, ${when})`,
        );
      }
    }
    return id;
  };

  const posts = written.map((demo) => ({ demo, id: post(demo) }));
  // The list must hold a post marked `passedOn`. Without one the next line throws, before anything
  // in the batch is written.
  const passedOn = posts.find(({ demo }) => demo.passedOn)!;
  post(DEMO_REZEMB, passedOn.id);
  await house.store.batch(statements);
}
