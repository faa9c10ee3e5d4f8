/*
 * Starts the server on older data, restored from `firstData.sql` into a temporary folder. One test
 * expects the update to succeed, and compares row counts and then the feed that a person from the
 * old data gets after signing in. The other makes the data unfit first, and expects a refusal that
 * leaves the definition of `user` alone.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'libsql';
import { expect, test } from 'vitest';
import type { Post } from '@/timeline/post';
import { DEMO_PASSWORD } from '../demo/people';
import { startServer } from '../testing';
import { databaseIn } from './folder';
import { sql } from './sql';

test('the data of the first server opens with all that people wrote', async () => {
  const dataDir = mkdtempSync(path.join(tmpdir(), 'zemb-'));
  const old = new Sqlite(databaseIn(dataDir));
  old.exec(readFileSync(path.join(import.meta.dirname, 'firstData.sql'), 'utf8'));
  // As when its owner was deleted by hand.
  old.exec(
    `PRAGMA foreign_keys = OFF; INSERT INTO session VALUES ('stray', '', 'token', '', '', '', '', 'gone')`,
  );
  const held = (table: string) => old.prepare(`SELECT * FROM "${table}"`).all([]).length;
  const tables = ['user', 'account', 'post', 'postRecipient', 'comment', 'reaction', 'appeal', 'pageAnswer'];
  const before = tables.map(held);
  old.close();

  // The stray session is an orphan before the update. `createTables` allows as many orphans as it
  // found, so this one does not stop the start.
  const server = await startServer({ dataDir, quickPasswords: false });
  const { store } = server.app.house;
  const after = await store.get<Record<string, number>>(sql`SELECT
    (SELECT count(*) FROM user) AS user, (SELECT count(*) FROM account) AS account,
    (SELECT count(*) FROM post) AS post, (SELECT count(*) FROM postRecipient) AS postRecipient,
    (SELECT count(*) FROM comment) AS comment, (SELECT count(*) FROM reaction) AS reaction,
    (SELECT count(*) FROM appeal) AS appeal, (SELECT count(*) FROM pageAnswer) AS pageAnswer`);
  expect(tables.map((table) => after?.[table])).toEqual(before);

  const noura = server.client();
  await noura('POST /api/auth/sign-in/username', { username: 'noura_two', password: DEMO_PASSWORD });
  const { posts } = (await noura('GET /api/mobile/feed')).body as { posts: Post[] };
  expect(posts.map(({ id }) => id)).toEqual(['asleep', 'copy', 'coffee', 'film', 'sea', 'secret', 'first']);
  expect(posts.at(-1)).toMatchObject({ chainCount: 1, commentCount: 2, viewerReaction: 'heart' });
  expect(posts[1].rezemb).toMatchObject({ name: 'Ali', text: 'The first words of all' });
  await server.stop();
  rmSync(dataDir, { recursive: true });
});

test('data that does not fit stays exactly as it was', async () => {
  const dataDir = mkdtempSync(path.join(tmpdir(), 'zemb-'));
  const old = new Sqlite(databaseIn(dataDir));
  old.exec(readFileSync(path.join(import.meta.dirname, 'firstData.sql'), 'utf8'));
  // The altered text makes `appeal` count as changed, and the copy names each held column that is
  // not in DROPPED, `answer` too. A newer table without that column makes the insert fail.
  old.exec("ALTER TABLE appeal ADD COLUMN answer TEXT DEFAULT 'We will see'");
  // It looks at `user` because the sign-in library adds missing columns to its tables by itself,
  // so undoing the migration alone would not take those away.
  const held = () => old.prepare('SELECT name, sql FROM sqlite_master WHERE name = ?').all(['user']);
  const before = held();
  await expect(startServer({ dataDir })).rejects.toThrow('Nothing was changed');
  expect(held()).toEqual(before);
  old.close();
  rmSync(dataDir, { recursive: true });
});
