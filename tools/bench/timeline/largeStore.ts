/*
 * Fills a test server's store with people, friendships and posts, and then with reactions, views
 * and comments. The viewer is made first, because the other people are copies of that row. People,
 * friendships and posts go in as one batch, and the second batch selects from what the first
 * wrote.
 */
import { listOf, named, type Sql, sql } from '../../../server/base/sql';
import { newId } from '../../../server/base/store';
import { startServer } from '../../../server/testing';
import { postStatements } from '../../../server/timeline/posts';

export const FRIENDS = 200;
const STRANGERS = 300;
export const POSTS = 20_000;

/** A server with 500 people who wrote 20,000 posts, each reacted to, commented on and seen. The first are friends. */
export async function largeStore() {
  const server = await startServer();
  const { store } = server.app.house;
  const viewer = await server.person('bench_viewer');
  const people = Array.from({ length: FRIENDS + STRANGERS }, () => newId());
  // One post a minute, about 14 days in all, with the last a minute before now.
  const start = Date.now() - POSTS * 60_000;
  const now = new Date();

  const inserts: Sql[] = [];
  // The INSERT below names no columns, so its values must follow the table's own order, which this
  // gives.
  const columns = await store.all<{ name: string }>(sql`SELECT name FROM pragma_table_info('user')`);
  for (const [index, id] of people.entries()) {
    const own: Record<string, string> = {
      id,
      username: `person_${index}`,
      email: `person_${index}@bench.example`,
    };
    // Columns without a value in own are copied from the viewer's row. A further column that must
    // be unique would need its own value there.
    const values = columns.map(({ name }) => sql`${own[name] ?? named(name)}`);
    inserts.push(sql`INSERT INTO user SELECT ${listOf(values)} FROM user WHERE id = ${viewer.id}`);
  }
  // Friends of one person mostly know each other.
  const circle = sql`(SELECT value AS id FROM json_each(${JSON.stringify([viewer.id, ...people.slice(0, FRIENDS)])}))`;
  // The viewer and 200 friends make 201 people, each paired with the 200 others: 40,200 rows, so
  // every friendship stands in both directions.
  inserts.push(sql`INSERT INTO friendship (userId, friendId, since)
    SELECT one.id, other.id, ${now} FROM ${circle} AS one, ${circle} AS other WHERE one.id <> other.id`);
  for (let index = 0; index < POSTS; index++) {
    const createdAt = new Date(start + index * 60_000);
    // 7 shares no factor with 500, so each person writes 40 posts and neighbouring posts have
    // different authors.
    const authorId = people[(index * 7) % people.length];
    const body = `Post number ${index}, about as long as people write when they have something small to tell.`;
    inserts.push(
      ...postStatements({
        authorId,
        kind: 'post',
        body,
        audience: index % 9 ? 'friends' : 'everyone',
        createdAt,
      }),
    );
  }
  await store.batch(inserts);
  const crowd = (count: number) =>
    sql`(SELECT id FROM user WHERE id <> ${viewer.id} LIMIT ${count}) AS person`;
  // Every post meets the same number of people, never the viewer: for 20,000 posts that is 160,000
  // reactions, 800,000 views and 80,000 comments.
  await store.batch([
    sql`INSERT INTO reaction (postId, userId, kind, createdAt)
      SELECT post.id, person.id, 'heart', ${now} FROM post, ${crowd(8)}`,
    sql`INSERT INTO seen (postId, userId, at) SELECT post.id, person.id, ${now} FROM post, ${crowd(40)}`,
    sql`INSERT INTO comment (id, postId, userId, body, createdAt)
      SELECT lower(hex(randomblob(12))), post.id, person.id, 'How lovely', ${now} FROM post, ${crowd(4)}`,
  ]);
  return { server, viewer, people, start };
}
