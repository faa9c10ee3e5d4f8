import { english } from '@/design/sentence';
import { clock, DAY } from '../base/clock';
import { notFound } from '../base/refusal';
import { type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';

export const tables = `
  CREATE TABLE formerUsername (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    username TEXT NOT NULL,
    changedAt TEXT NOT NULL
  );
  CREATE INDEX formerBearers ON formerUsername (username, changedAt);
`;

/** Many first names are no longer. */
export const SHORTEST_USERNAME = 3;

/** For so long nobody else can take a name that was given up. */
export const HELD_FOR = 30 * DAY;

/** Names that would pass for the house itself. */
export const isReserved = (username: string) =>
  /^(zemb.*|admin|support|staff|team|moderator)$/.test(username);

const lastBearer = (username: string | Sql, since = new Date(0)) => sql`(SELECT userId FROM formerUsername
  WHERE formerUsername.username = ${username} AND changedAt > ${since} ORDER BY changedAt DESC LIMIT 1)`;

const bearer = (username: string | Sql) =>
  sql`(SELECT id FROM user AS bearer WHERE bearer.username = ${username})`;

/** The id that a name in small letters leads to. Old links and mentions hold until somebody else takes the name. */
export const meantBy = (username: string | Sql) =>
  sql`coalesce(${bearer(username)}, ${lastBearer(username)})`;

/** The name that its owner has by now: browsers go on filling in the one that they have kept with the password. */
export async function presentName(store: Store, username: string): Promise<string> {
  const owner = await store.get<{ username: string }>(
    sql`SELECT username FROM user WHERE id = ${meantBy(username)}`,
  );
  return owner?.username ?? username;
}

/** The id of whoever has a name in small letters, or has it kept. */
export const holderOf = (username: string) =>
  sql`coalesce(${bearer(username)}, ${lastBearer(username, new Date(clock.now() - HELD_FOR))})`;

/** For the demo and the tests, which know people by their present name. */
export async function idCalled(store: Store, username: string): Promise<string> {
  const person = await store.get<{ id: string }>(sql`SELECT id FROM user WHERE username = ${username}`);
  if (!person) throw notFound(english('There is nobody called {username}.', { username }));
  return person.id;
}
