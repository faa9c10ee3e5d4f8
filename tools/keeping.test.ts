import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, test } from 'vitest';
import { SESSION_COOKIE } from '../server/base/viewer';
import { DEMO_PASSWORD } from '../server/demo/people';
import { formWith, startServer } from '../server/testing';

const PHOTO = Buffer.from('R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==', 'base64');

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
  const { cookies } = (await server.client()('POST /api/auth/sign-in/username', signIn)).raw;
  const { value } = cookies.find(({ name }) => name === SESSION_COOKIE)!;

  run('backup', folder);
  expect(run('deleteAccount', 'leaves_soon')).toContain('gone');
  expect((await writer.call('GET /api/mobile/feed')).body.posts).toHaveLength(1);
  await server.stop();

  const copy = await startServer({ dataDir: folder });
  const cookie = `${SESSION_COOKIE}=${encodeURIComponent(value)}`;
  const { posts } = (await copy.client()('GET /api/mobile/feed', undefined, { cookie })).body;
  expect(posts.map(({ kind }: { kind: string }) => kind)).toEqual(['post', 'photo']);
  expect((await copy.client()(`GET ${posts[1].imageUrl}`)).status).toBe(200);
  await copy.stop();
  rmSync(folder, { recursive: true });
});
