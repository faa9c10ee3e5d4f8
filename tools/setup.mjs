// What a fresh clone needs before anything else runs. Plain Node: nothing is installed yet.
import { execFileSync, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

export const root = join(import.meta.dirname, '..');

export function run(command, args, env = {}) {
  const { status } = spawnSync(command, args, {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, ...env },
  });
  if (status !== 0) process.exit(status ?? 1);
}

const hashOf = (paths) => {
  const hash = createHash('sha1');
  const visit = (path) => {
    const full = join(root, path);
    if (!existsSync(full)) return;
    let entries;
    try {
      entries = readdirSync(full).sort();
    } catch {
      hash.update(path).update(readFileSync(full));
      return;
    }
    for (const entry of entries) visit(join(path, entry));
  };
  for (const path of paths) visit(path);
  return hash.digest('hex');
};

/** Runs `work` unless the content of `paths` is what it was the last time `work` ended well. */
function whenChanged(mark, paths, work) {
  const markFile = join(root, mark);
  const hash = hashOf(paths);
  if (existsSync(markFile) && readFileSync(markFile, 'utf8') === hash) return;
  work();
  mkdirSync(dirname(markFile), { recursive: true });
  writeFileSync(markFile, hash);
}

export function installPackages() {
  whenChanged('node_modules/.installed', ['package-lock.json'], () => {
    console.log('Installing packages…');
    run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']);
  });
}

const SOURCES = ['src', 'assets', 'app.config.ts', 'metro.config.cjs', 'package-lock.json'];
const expoEnv = { CI: '1', EXPO_NO_TELEMETRY: '1', EXPO_OFFLINE: '1' };

export const gatherTexts = () => run(process.execPath, ['--import', 'tsx', 'tools/copyPairs.ts']);

/** The web app that the server hands out, in dist/web. */
export function buildWeb() {
  gatherTexts();
  whenChanged('dist/web.built', [...SOURCES, 'tools/packWeb.mjs'], () => {
    console.log('Building the web app (about a minute the first time)…');
    run('npx', ['expo', 'export', '-p', 'web', '--output-dir', 'dist/web'], expoEnv);
    run('node', ['tools/packWeb.mjs', 'dist/web']);
  });
}

/** Proves that the phone's bundle builds. Bytecode is left to release builds: it takes a minute each time. */
export function buildAndroid() {
  whenChanged('dist/android.built', SOURCES, () => {
    const args = [
      'expo',
      'export',
      '-p',
      'android',
      '--output-dir',
      'dist/android',
      '--no-bytecode',
      '--no-minify',
    ];
    run('npx', args, expoEnv);
  });
}

/** The browser that tests drive: the one on the machine, else Debian's package. */
export function browserPath() {
  const find = () => {
    for (const name of [process.env.CHROMIUM_PATH, 'chromium', 'chromium-browser', 'google-chrome']) {
      if (!name) continue;
      const found = spawnSync('which', [name], { encoding: 'utf8' }).stdout.trim();
      if (found) return found;
    }
    return undefined;
  };
  const found = find();
  if (found) return found;
  if (process.platform === 'linux' && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    console.log('Installing a browser for the tests…');
    execFileSync('apt-get', ['update', '-qq'], { stdio: 'ignore' });
    run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium'], {
      DEBIAN_FRONTEND: 'noninteractive',
    });
  }
  return find();
}
