/*
 * Starts a fresh server for the test, fills its releases folder with files and checks the status
 * that the download route gives for a list of names.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startServer, type TestServer } from '../testing';

let server: TestServer;
beforeEach(async () => {
  server = await startServer();
});
afterEach(async () => {
  await server.stop();
});

test('anybody gets the manifests and packages of the folder, and nothing else', async () => {
  const { releasesDir } = server.app.house;
  mkdirSync(releasesDir);
  // The last file lands beside the folder and does exist, so its 404 comes from the slash in the
  // decoded name.
  for (const name of ['android-release.json', 'zemb-2.apk', 'signing.jks', '../outside.apk']) {
    writeFileSync(path.join(releasesDir, name), '{}');
  }
  const expected = {
    'android-release.json': 200,
    'zemb-2.apk': 200,
    'android-beta-release.json': 204,
    'zemb-3.apk': 404,
    'signing.jks': 404,
    '..%2Foutside.apk': 404,
  };
  for (const [name, status] of Object.entries(expected)) {
    expect([name, (await server.client()(`GET /downloads/${name}`)).status]).toEqual([name, status]);
  }
});
