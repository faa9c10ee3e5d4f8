// What a fresh clone needs before anything else runs. Plain Node: nothing is installed yet.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { setPriority } from 'node:os';
import { dirname, join, relative } from 'node:path';

const { version } = process;
if ('v20.19'.localeCompare(version, 'en', { numeric: true }) > 0) {
  console.error(`Node ${version} is too old. Install 20.19 or newer: https://nodejs.org/en/download`);
  process.exit(1);
}

export const root = join(import.meta.dirname, '..');

/** Runs a program to its end, and ends this one too when it fails. */
export function run(command, args, env = {}) {
  const { status, signal, error } = spawnSync(command, args, {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, ...env },
  });
  if (error)
    console.error(`"${command}" could not be started. Is it installed and on the path? (${error.code})`);
  // The system takes the largest program when its memory runs out, and says so in its own log alone.
  if (signal === 'SIGKILL') console.error('This step was killed, most likely for want of memory.');
  if (status !== 0) process.exit(status ?? 1);
}

export const node = (args, env) => run(process.execPath, args, env);

/** What a job prints is shown at once if it is live, else in one piece when it ends; of a quiet one only when it fails. */
const runJob = ({ name, args, isQuiet, isLive }) =>
  new Promise((resolve) => {
    const started = Date.now();
    let output = '';
    const child = spawn(process.execPath, args, {
      cwd: root,
      env: { ...process.env, NO_COLOR: '1' },
      stdio: isLive ? 'inherit' : 'pipe',
    });
    // The longest job goes first, and the others fill what it leaves.
    if (!isLive) setPriority(child.pid, 10);
    child.stdout?.on('data', (data) => (output += data));
    child.stderr?.on('data', (data) => (output += data));
    child.on('close', (code) => {
      const endedWell = code === 0;
      console.log(`${endedWell ? '✓' : '✗'} ${name} (${((Date.now() - started) / 1000).toFixed(1)} s)`);
      if (!endedWell || !isQuiet) console.log(output.trim());
      resolve(endedWell);
    });
  });

/** Runs scripts at the same time, each to its end, and then ends this one too if any has failed. */
export async function sideBySide(jobs) {
  console.log(`${jobs.map(({ name }) => name).join(', ')}…`);
  if ((await Promise.all(jobs.map(runJob))).includes(false)) process.exit(1);
}

/** The script behind a package's command. Windows cannot start what lies in node_modules/.bin without a shell. */
export function commandOf(name) {
  const folder = join(root, 'node_modules', name);
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
  return join(folder, typeof bin === 'string' ? bin : Object.values(bin)[0]);
}

/** The files in a folder and below it, by their paths from there. */
const filesIn = (folder) =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => relative(folder, join(entry.parentPath, entry.name)))
    .sort();

function hashOf(paths) {
  const hash = createHash('sha1');
  for (const path of paths) {
    const isFolder = path.endsWith('/');
    for (const file of isFolder ? filesIn(join(root, path)).map((name) => path + name) : [path]) {
      if (!/\.test\.tsx?$/.test(file)) hash.update(file).update(readFileSync(join(root, file)));
    }
  }
  return hash.digest('hex');
}

/** Runs `work` unless the content of `paths` is what it was the last time `work` ended well. */
export function whenChanged(mark, paths, work) {
  const markFile = join(root, mark);
  const hash = hashOf(paths);
  if (existsSync(markFile) && readFileSync(markFile, 'utf8') === hash) return;
  work();
  mkdirSync(dirname(markFile), { recursive: true });
  writeFileSync(markFile, hash);
}

export function installPackages() {
  const mark = 'node_modules/.installed';
  // A folder that was copied from another kind of computer brought packages along that do not run here.
  const ownPrograms = `node_modules/@esbuild/${process.platform}-${process.arch}`;
  if (!existsSync(join(root, ownPrograms))) rmSync(join(root, mark), { force: true });
  whenChanged(mark, ['package-lock.json'], () => {
    console.log('Installing packages…');
    const args = ['ci', '--no-audit', '--no-fund', '--loglevel=error'];
    // On Windows `npm` is a batch file; the npm that started us says where its script is.
    const npm = process.env.npm_execpath;
    if (npm) node([npm, ...args]);
    else run('npm', args);
  });
}

const SOURCES = ['src/', 'assets/', 'app.config.ts', 'metro.config.cjs', 'package-lock.json'];

const exportApp = (platform, folder, flags, env) => {
  const { BUILD_WORKERS } = process.env;
  const workers = BUILD_WORKERS ? ['--max-workers', BUILD_WORKERS] : [];
  node([commandOf('expo'), 'export', '-p', platform, '--output-dir', folder, ...workers, ...flags], {
    CI: '1',
    EXPO_NO_TELEMETRY: '1',
    EXPO_OFFLINE: '1',
    ...env,
  });
};

/** Once: whatever this process starts afterwards finds them. */
export function gatherTexts() {
  if (process.env.TEXTS_GATHERED) return;
  node(['--import', 'tsx', 'tools/copyPairs.ts']);
  process.env.TEXTS_GATHERED = '1';
}

/**
 * Moves a build to where it is served. Its files are named by their content, so only the page, which goes last, shows
 * the change. The files of the build before stay for the pages that are still open.
 */
function publish(built, served) {
  const files = filesIn(built).filter((file) => file !== 'index.html');
  for (const file of [...files, 'index.html']) {
    mkdirSync(dirname(join(served, file)), { recursive: true });
    renameSync(join(built, file), join(served, file));
  }
  const list = `${served}.files.json`;
  const kept = new Set(['index.html', ...files, ...(existsSync(list) ? JSON.parse(readFileSync(list)) : [])]);
  for (const file of filesIn(served)) if (!kept.has(file)) rmSync(join(served, file));
  writeFileSync(list, JSON.stringify(files));
  rmSync(built, { recursive: true });
}

/** Once, as above: the server's own modules in one file, for to load them one by one takes half of each start. */
export function buildServer() {
  if (process.env.BUILT_SERVER) return;
  gatherTexts();
  const file = 'dist/server.mjs';
  whenChanged('dist/server.built', ['server/', 'src/', 'package-lock.json', 'tools/bundleServer.mjs'], () =>
    node(['tools/bundleServer.mjs', file]),
  );
  process.env.BUILT_SERVER = file;
}

/** The web app that the server hands out, in dist/web. */
export function buildWeb() {
  gatherTexts();
  const [built, served, graph] = ['web.next', 'web', 'web.graph.json'].map((name) =>
    join(root, 'dist', name),
  );
  if (!existsSync(served)) rmSync(`${served}.built`, { force: true });
  whenChanged('dist/web.built', [...SOURCES, 'tools/web/'], () => {
    console.log('Building the web app (about a minute the first time)…');
    mkdirSync(dirname(graph), { recursive: true });
    exportApp('web', built, [], { EXPO_NO_BUNDLE_SPLITTING: '1', MODULE_GRAPH: graph });
    node(['--import', 'tsx', 'tools/web/pack.ts', built, graph]);
    publish(built, served);
  });
}

/** A project of one line, as the framework sets it up and builds it: what an opening costs before any app is there. */
export function buildEmptyPage() {
  const project = 'tools/bench/emptyPage';
  whenChanged('dist/empty.built', [`${project}/`, 'package-lock.json'], () =>
    exportApp('web', join(root, 'dist/empty'), [project]),
  );
  return 'dist/empty';
}

/** Proves that the phone's bundle builds. Bytecode is left to release builds: it takes a minute each time. */
export function buildAndroid() {
  gatherTexts();
  whenChanged('dist/android.built', SOURCES, () =>
    exportApp('android', 'dist/android', ['--no-bytecode', '--no-minify']),
  );
}

if (process.argv[1] === import.meta.filename) installPackages();
