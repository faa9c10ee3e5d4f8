// Run by starting.test.ts where /mnt is a disk of a few megabytes: fills it, stops the server, and reads from the next.
import { openSync, writeSync } from 'node:fs';
import { stageTable } from '../server/arcade/staging';
import { SESSION_COOKIE } from '../server/base/viewer';
import { DEMO_PASSWORD } from '../server/demo/people';
import { startServer } from '../server/testing';

const dataDir = '/mnt/data';
const first = await startServer({ dataDir });
const { call } = await first.person('still_reads');
const post = { idempotencyKey: 'k', kind: 'post', audience: 'friends', body: 'Written before' };
await call('POST /api/mobile/posts', post);
await stageTable(first.app.house, { game: 'dots', players: ['still_reads'] });
const signIn = { username: 'still_reads', password: DEMO_PASSWORD };
const { cookies } = (await call('POST /api/auth/sign-in/username', signIn)).raw;
const token = cookies.find(({ name }) => name === SESSION_COOKIE)!.value;

/**
 * A second file on the same disk takes up the room, 4096 bytes at a time, until a write throws.
 * This has to come before the stop, so that the first server shuts down with no room left.
 */
const filling = openSync('/mnt/rest', 'a');
try {
  for (;;) writeSync(filling, Buffer.alloc(4096));
} catch {
  // Full.
}
await first.stop();

const next = await startServer({ dataDir });
const cookie = `${SESSION_COOKIE}=${encodeURIComponent(token)}`;
const { body } = await next.client()('GET /api/mobile/feed', undefined, { cookie });
// Prints "Written before" if the post outlived the full disk. The cookie comes from the first
// server, so the session must have outlived it too.
console.log(body.posts[0].body);
await next.stop();
