import { sql } from '../base/sql';
import type { Store } from '../base/store';

/** Whether anybody can answer. */
export const hasAdmin = async (store: Store): Promise<boolean> =>
  (await store.get(sql`SELECT 1 FROM user WHERE isAdmin AND NOT restricted`)) !== undefined;

/** Puts each thread that waits for an answer into the inbox of every admin who was not told, such as a new one. */
export const tellOfWaiting = sql`INSERT INTO notification (id, userId, actorId, type, subject, link, createdAt)
  SELECT lower(hex(randomblob(12))), admin.id, thread.userId, 'support_request', thread.id,
    '/support/' || thread.id, newest.createdAt
  FROM supportThread AS thread
    JOIN supportMessage AS newest ON newest.id = (SELECT max(id) FROM supportMessage WHERE threadId = thread.id)
    JOIN user AS admin ON admin.isAdmin AND admin.id != thread.userId
  WHERE thread.status = 'open' AND newest.senderId = thread.userId
  ON CONFLICT DO NOTHING`;

/** Answers whether there is somebody of that name. */
export const makeAdmin = (store: Store, username: string): Promise<boolean> =>
  store.transaction(async () => {
    const person = await store.get<{ id: string; isWithdrawn: number }>(
      sql`SELECT id, isPrivate AND NOT isAdmin AS isWithdrawn FROM user WHERE username = ${username}`,
    );
    if (!person) return false;
    // An admin posts to everybody from a private account, too. What it has taken back from strangers stays so.
    if (person.isWithdrawn) {
      for (const table of [sql`post`, sql`boof`]) {
        await store.run(
          sql`UPDATE ${table} SET audience = 'friends' WHERE authorId = ${person.id} AND audience = 'everyone'`,
        );
      }
    }
    await store.batch([sql`UPDATE user SET isAdmin = 1 WHERE id = ${person.id}`, tellOfWaiting]);
    return true;
  });
