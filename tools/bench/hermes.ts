// Runs a script in the phone's script engine: the real Hermes, interpreted, as phones run it.
import { execFile } from 'node:child_process';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { build } from 'esbuild';

const root = fileURLToPath(new URL('../..', import.meta.url));
const require = createRequire(import.meta.url);
const run = promisify(execFile);

const FOLDERS: Partial<Record<NodeJS.Platform, string>> = {
  linux: 'linux64-bin',
  darwin: 'osx-bin',
  win32: 'win64-bin',
};

/** What the bare engine lacks, and what the phone's newer one has. */
const PRELUDE = `
for (const { prototype } of [Array, String])
  if (!prototype.at)
    Object.defineProperty(prototype, 'at', {
      value(index) { return this[index < 0 ? this.length + index : index]; },
    });
globalThis.console ??= { log: print, warn: () => {}, error: print };
globalThis.performance ??= { now: Date.now };
globalThis.HermesInternal?.enablePromiseRejectionTracker({
  allRejections: true,
  onUnhandled: (id, error) => print(error?.stack ?? error),
});
`;

async function bundle(entry: string): Promise<string> {
  const { outputFiles } = await build({
    entryPoints: [entry],
    bundle: true,
    write: false,
    format: 'iife',
    platform: 'neutral',
    mainFields: ['module', 'main'],
    target: 'esnext',
    alias: { '@': join(root, 'src') },
    define: { __DEV__: 'false' },
    logLevel: 'warning',
  });
  return outputFiles[0].text;
}

/** The engine has no classes or async functions of its own: the app's Babel preset lowers them. */
async function lowered(code: string): Promise<string> {
  const babel = require('@babel/core');
  const { code: result } = await babel.transformAsync(code, {
    configFile: false,
    babelrc: false,
    filename: 'bench.js',
    sourceType: 'script',
    presets: [
      [
        require('@react-native/babel-preset'),
        { disableImportExportTransform: true, enableBabelRuntime: false },
      ],
    ],
  });
  return result;
}

async function runScript<T>(code: string, command: string, args: string[]): Promise<T> {
  const folder = await mkdtemp(join(tmpdir(), 'zemb-bench-'));
  try {
    const file = join(folder, 'bench.js');
    await writeFile(file, PRELUDE + code);
    const { stdout } = await run(command, [...args, file], { maxBuffer: 64 << 20 });
    const answer = stdout.trimEnd().split('\n').at(-1) ?? '';
    if (!/^[[{"\d]/.test(answer)) throw new Error(`The script printed no result:\n${stdout}`);
    return JSON.parse(answer);
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}

/**
 * Bundles a TypeScript entry, runs it in Hermes and answers what it printed: the entry ends with
 * `console.log(JSON.stringify(result))`. It may import any module without view or device code; timers and
 * `performance.now()` (whole milliseconds) are there.
 */
export async function runInHermes<T>(entry: string): Promise<T> {
  const folder = FOLDERS[process.platform];
  if (!folder) throw new Error(`No Hermes for ${process.platform}`);
  const hermes = join(root, 'node_modules/hermes-engine-cli', folder, 'hermes');
  return runScript(await lowered(await bundle(entry)), hermes, ['-O']);
}

/** The same entry in Node, for comparison. */
export async function runInNode<T>(entry: string): Promise<T> {
  return runScript(await bundle(entry), process.execPath, []);
}
