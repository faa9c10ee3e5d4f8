/*
 * Runs the backup and deleteAccount tools as processes of their own, against data folders in the
 * temporary directory, and checks what they leave behind. The first test copies a folder while its
 * uploads keep changing, then tries two copies that have to be refused. The second works on a
 * running server: it makes two friends with a post each, copies the data, deletes one friend, and
 * at last starts a server on the copy. The order there matters, for the copy has to hold what the
 * deletion takes away afterwards.
 */
import { execFile, execFileSync } from 'node:child_process';
import {
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { promisify } from 'node:util';
import Sqlite from 'libsql';
import { expect, test } from 'vitest';
import { ROOMS } from '@/android/arcade/table/room';
import { clock, MINUTE } from '../server/base/clock';
import { databaseIn } from '../server/base/folder';
import { DEMO_PASSWORD } from '../server/demo/people';
import { cookieOf, formWith, startServer } from '../server/testing';

const PHOTO = Buffer.from('R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==', 'base64');

test('a copy is whole though files come and go meanwhile, and has its name only then', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zemb-'));
  const [DATA_DIR, copy] = [path.join(folder, 'data'), path.join(folder, 'copy')];
  const uploads = path.join(folder, 'another disk');
  mkdirSync(uploads);
  mkdirSync(DATA_DIR);
  symlinkSync(uploads, path.join(DATA_DIR, 'uploads'));
  new Sqlite(databaseIn(DATA_DIR)).exec('CREATE TABLE user (id)');
  const kept = Array.from({ length: 300 }, (_, index) => `${index}.jpg`);
  for (const name of kept) writeFileSync(path.join(uploads, name), PHOTO);
  const env = { ...process.env, DATA_DIR };
  const backUp = (to = copy) =>
    promisify(execFile)(process.execPath, ['--import', 'tsx', 'tools/backup.ts', to], { env });

  let isCopying = true;
  const copying = backUp().finally(() => {
    isCopying = false;
  });
  // A file comes as .part, is renamed, and goes again fifty rounds later: round 50 adds new-50.jpg
  // and removes new-0.jpg.
  for (let count = 0; isCopying; count++) {
    const [part, whole] = [`new-${count}.part`, `new-${count}.jpg`].map((name) => path.join(uploads, name));
    writeFileSync(part, PHOTO);
    renameSync(part, whole);
    if (count >= 50) rmSync(path.join(uploads, `new-${count - 50}.jpg`));
    // The loop is synchronous otherwise. Without this pause the end of the child process would not
    // be heard, and isCopying would stay true for good.
    if (count % 20 === 0) await new Promise(setImmediate);
  }
  await copying;
  expect(lstatSync(path.join(copy, 'uploads')).isDirectory()).toBe(true);
  expect(readdirSync(path.join(copy, 'uploads'))).toEqual(expect.arrayContaining(kept));
  const next = `${copy} of the next day`;
  await backUp(next);
  const linksOf = (place: string) => statSync(path.join(place, 'uploads', kept[0])).nlink;
  // The two copies have one file between them, so its link count is 2 in both. The original counts
  // 1, so it is not linked to a copy.
  expect([DATA_DIR, copy, next].map(linksOf), 'copies share a photo among themselves').toEqual([1, 2, 2]);

  // The earlier copies go first, so that the last list shows whether the failed one left anything,
  // under its own name or another.
  for (const each of [copy, next]) rmSync(each, { recursive: true });
  await expect(backUp(path.join(DATA_DIR, 'copy')), 'a copy of itself').rejects.toThrow('outside');
  writeFileSync(databaseIn(DATA_DIR), 'damaged');
  await expect(backUp()).rejects.toThrow('Nothing was copied');
  expect(readdirSync(folder)).toEqual(['another disk', 'data']);
  rmSync(folder, { recursive: true });
});

test('a running server is copied whole, and loses an account with all that is theirs', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zemb-'));
  const server = await startServer();
  const run = (script: string, argument: string) =>
    execFileSync(process.execPath, ['--import', 'tsx', `tools/${script}.ts`, argument], {
      env: { ...process.env, DATA_DIR: server.dataDir },
      encoding: 'utf8',
    });
  const writer = await server.person('stays_here');
  const leaver = await server.person('leaves_soon');
  await server.befriend(writer.id, leaver.id);
  const { url } = (await writer.call('POST /api/upload', formWith(PHOTO))).body;
  const post = { idempotencyKey: 'k', kind: 'photo', audience: 'friends', imageUrl: url };
  await writer.call('POST /api/mobile/posts', post);
  await leaver.call('POST /api/mobile/posts', { ...post, kind: 'post', imageUrl: undefined, body: 'Bye' });

  const signIn = { username: 'stays_here', password: DEMO_PASSWORD };
  // The session is made before the copy, so that its cookie is also known to the server that
  // starts from the copy.
  const cookie = cookieOf(await server.client()('POST /api/auth/sign-in/username', signIn));

  expect(run('admin', 'stays_here')).toContain('is an admin now');
  expect((await writer.call('GET /api/mobile/settings')).body.user.isAdmin).toBe(true);
  run('backup', folder);
  const table = (await leaver.call(`POST ${ROOMS}`, { game: 'chess' })).body.room;
  await writer.call(`POST ${ROOMS}/${table.id}/join`, {});
  expect(run('deleteAccount', '@leaves_soon')).toContain('gone');
  await clock.advance(MINUTE);
  expect((await writer.call(`GET ${ROOMS}/${table.id}`)).body.room.status).toBe('canceled');
  expect((await writer.call('GET /api/mobile/feed')).body.posts).toHaveLength(1);
  await server.stop();

  const copy = await startServer({ dataDir: folder });
  const { posts } = (await copy.client()('GET /api/mobile/feed', undefined, { cookie })).body;
  // The copy is older than the deletion, so the leaver's post is in it, newest first, while the
  // live feed had one post left.
  expect(posts.map(({ kind }: { kind: string }) => kind)).toEqual(['post', 'photo']);
  expect((await copy.client()(`GET ${posts[1].imageUrl}`)).status).toBe(200);
  await copy.stop();
  rmSync(folder, { recursive: true });
});
