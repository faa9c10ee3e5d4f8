import { createHash } from 'node:crypto';
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Server } from '../server';

export const PACKAGE = Buffer.alloc(3 * 1024 * 1024, 'zemb');

/** Publishes a build on the stable channel. The manifest describes `PACKAGE`, whatever is `served` under its name. */
export function publish({ releases }: Server, versionCode: number, served = PACKAGE) {
  const manifest = {
    schemaVersion: 1,
    packageName: 'app.zemb.kdl',
    versionCode,
    versionName: `1.${versionCode}.0`,
    sha256: createHash('sha256').update(PACKAGE).digest('hex'),
    bytes: PACKAGE.length,
    apkUrl: 'https://localhost/downloads/zemb.apk',
  };
  mkdirSync(releases, { recursive: true });
  writeFileSync(join(releases, 'zemb.apk'), served);
  writeFileSync(join(releases, 'android-release.json'), JSON.stringify(manifest));
}

/** The folder outlives a test's reset. */
export const unpublish = ({ releases }: Server) => rmSync(releases, { recursive: true, force: true });
