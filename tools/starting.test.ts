// The server as whoever looks after it meets it: real processes, on ports and disks that fail.
import { execFile, execFileSync, spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { promisify } from 'node:util';
import Sqlite from 'libsql';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { databaseIn } from '../server/base/folder';
import { buildServer } from './setup.mjs';

const folder = mkdtempSync(path.join(tmpdir(), 'zemb-'));
const damaged = path.join(folder, 'damaged');
const shut = path.join(folder, 'shut');
const busy = createServer();
let port: number;
/**
 * Loaded before setup.mjs compares versions: 18.20.4 is below 20.19, so it exits with 1. It holds
 * no space, at which NODE_OPTIONS would be split.
 */
const OLDER_NODE = "Object.defineProperty(process,'version',{value:'v18.20.4'})";
/**
 * Built at each call, so it carries the BUILT_SERVER that beforeAll sets. DEMO must be given, as
 * serve.mjs would else make it 1.
 */
const envWith = (settings: object) => ({
  ...process.env,
  DEMO: '0',
  PORT: '0',
  DATA_DIR: path.join(folder, 'data'),
  ...settings,
});

beforeAll(async () => {
  // Sets BUILT_SERVER for the starts below, which then skip the build and print nothing of it.
  buildServer();
  mkdirSync(damaged);
  writeFileSync(databaseIn(damaged), 'no database '.repeat(999));
  // As a file of another user is to everybody but root.
  mkdirSync(path.join(shut, 'zemb.db-lock'), { recursive: true });
  busy.listen(0, '127.0.0.1');
  await once(busy, 'listening');
  ({ port } = busy.address() as AddressInfo);
});
afterAll(() => {
  busy.close();
  rmSync(folder, { recursive: true });
});

// The settings are functions because this table is made before beforeAll has filled `port`. The
// case with HOST has its own data folder, apart from those running beside it.
test.concurrent.each([
  ['a port in use', () => ({ PORT: String(port) }), 'in use'],
  ["another computer's address", () => ({ HOST: '192.0.2.1', DATA_DIR: `${folder}/other` }), 'HOST'],
  ['a damaged database', () => ({ DATA_DIR: damaged }), 'damaged'],
  ['data that cannot be opened', () => ({ DATA_DIR: shut }), 'belong'],
  ['an address without its beginning', () => ({ PUBLIC_ORIGIN: 'zemb.example:4600' }), 'PUBLIC_ORIGIN'],
  ['a wrong proxy', () => ({ TRUSTED_PROXIES: 'the-proxy' }), 'TRUSTED_PROXIES'],
  ['an older Node', () => ({ NODE_OPTIONS: `--import=data:text/javascript,${OLDER_NODE}` }), 'too old'],
])('%s is told in one line, and the server does not start', async (_, settings, word) => {
  const starting = promisify(execFile)(process.execPath, ['tools/serve.mjs'], { env: envWith(settings()) });
  // Without the m flag, and as a dot matches no line break, the pattern admits exactly one line.
  await expect(starting).rejects.toMatchObject({
    code: 1,
    stderr: expect.stringMatching(new RegExp(`^.*${word}.*\\n$`)),
  });
});

test('a crash is told, and ends the start with a failure; a stop is none', async () => {
  // Both rounds use one data folder: the second starts on what the killed server left.
  for (const [signal, ending] of [
    ['SIGKILL', 1],
    ['SIGTERM', 0],
  ] as const) {
    const start = spawn(process.execPath, ['tools/serve.mjs'], { env: envWith({ TRUSTED_PROXIES: '' }) });
    const ended = once(start, 'exit');
    let errors = '';
    start.stderr.on('data', (text) => (errors += text));
    // BUILT_SERVER is set, so the first output is the server's own, and pgrep will find it.
    await once(start.stdout, 'data');
    const child = Number(execFileSync('pgrep', ['-P', String(start.pid)]));
    // A stop reaches both, as from a terminal.
    for (const pid of ending ? [child] : [child, start.pid!]) process.kill(pid, signal);
    // serve.mjs ends by itself with a code, so the signal is null: a killed child gives 1, a stop
    // 0.
    expect(await ended).toEqual([ending, null]);
    expect(errors).toBe(ending ? 'The server has crashed (SIGKILL).\n' : '');
    // Whoever copies the database of a stopped server needs no other file.
    expect(statSync(`${databaseIn(path.join(folder, 'data'))}-wal`).size > 0).toBe(ending === 1);
  }
});

test('a step that the system ends for want of memory says so', () => {
  // Signal 9 leaves the inner Node without a status, so `run` tells of it and exits with 1.
  const step = `import('./tools/setup.mjs').then(({ node }) => node(['-e', 'process.kill(process.pid, 9)']))`;
  const { status, stderr } = spawnSync(process.execPath, ['-e', step], { encoding: 'utf8' });
  expect([status, stderr]).toEqual([1, expect.stringContaining('want of memory')]);
});

test('a circle that begins where the demo was tried shuts out its people, whose password everybody knows', async () => {
  const data = path.join(folder, 'tried');
  let told = '';
  // One data folder all along: as a demo, then without, then as a demo again.
  for (const DEMO of ['1', '0', '1']) {
    const server = spawn(process.execPath, ['tools/serve.mjs'], { env: envWith({ DEMO, DATA_DIR: data }) });
    // Text is gathered until the word is there, since a chunk may end inside it. `told` begins
    // anew each time, so the last start's output is what remains.
    for (told = ''; !/Secret|Support/.test(told); ) told += (await once(server.stdout, 'data'))[0];
    server.kill();
    await once(server, 'exit');
  }
  // One distinct value, 1, means that there are people and each is restricted.
  const people = new Sqlite(databaseIn(data)).prepare('SELECT DISTINCT restricted FROM user').all([]);
  expect(people).toEqual([{ restricted: 1 }]);
  expect(told, 'nobody is offered their accounts').not.toContain('Sign in');
});

/** Linux lets anybody have a disk of their own who is alone with it. */
const withSmallDisk = (command: string) =>
  spawnSync('unshare', ['-rm', 'sh', '-c', `mount -t tmpfs -o size=12m none /mnt && ${command}`], {
    encoding: 'utf8',
  });

// Tried while the tests are collected: where `unshare` is missing or refused, the status is not 0
// and this is skipped.
test.runIf(withSmallDisk('true').status === 0)('stopped and started on a full disk, it can be read', () => {
  const { stdout, stderr } = withSmallDisk(`${process.execPath} --import tsx tools/onFullDisk.ts`);
  expect(stdout, stderr).toBe('Written before\n');
});

test('a folder that is carried to another kind of computer gets its own packages there', () => {
  const carried = path.join(folder, 'carried');
  mkdirSync(path.join(carried, 'tools'), { recursive: true });
  copyFileSync('tools/setup.mjs', path.join(carried, 'tools/setup.mjs'));
  writeFileSync(path.join(carried, 'package-lock.json'), '');
  // In place of npm: makes just the folder that installPackages looks for, named by the processor
  // that Node reports.
  const npm = `import { mkdirSync } from 'node:fs';
    mkdirSync(\`node_modules/@esbuild/\${process.platform}-\${process.arch}\`, { recursive: true });`;
  writeFileSync(path.join(carried, 'npm.mjs'), npm);
  const startOn = (arch: string) =>
    execFileSync(process.execPath, ['tools/setup.mjs'], {
      cwd: carried,
      encoding: 'utf8',
      env: {
        npm_execpath: 'npm.mjs',
        NODE_OPTIONS: `--import=data:text/javascript,Object.defineProperty(process,'arch',{value:'${arch}'})`,
      },
    });
  // Output means an install: the first start has no mark, the second finds mark and folder, the
  // third lacks the arm64 folder and so drops the mark.
  expect(['x64', 'x64', 'arm64'].map((arch) => startOn(arch) !== '')).toEqual([true, false, true]);
});

test('the npm of Debian 13 can install it: an override that leads to a folder hides the lock file from 9.2', () => {
  const { dependencies, overrides } = JSON.parse(readFileSync('package.json', 'utf8'));
  // A rule may nest others, and `$name` stands for that package's entry in dependencies: if that
  // begins with `file:`, the rule counts.
  const leadsToFolder = (rule: string | object): boolean =>
    typeof rule === 'object'
      ? Object.values(rule).some(leadsToFolder)
      : /^file:/.test(rule.startsWith('$') ? dependencies[rule.slice(1)] : rule);
  expect(Object.keys(overrides).filter((name) => leadsToFolder(overrides[name]))).toEqual([]);
});
