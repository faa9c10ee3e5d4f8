// Lint, types and unit tests side by side: run before every commit.
import { spawn } from 'node:child_process';
import { commandOf, gatherTexts, root } from './setup.mjs';

gatherTexts();

const paths = process.argv.slice(2);
const jobs = {
  lint: ['@biomejs/biome', 'check', '--error-on-warnings', ...(paths.length ? paths : ['.'])],
  'types (phone)': ['typescript', '-p', 'tsconfig.json'],
  'types (browser)': ['typescript', '-p', 'tsconfig.web.json'],
  'types (server)': ['typescript', '-p', 'tsconfig.server.json'],
  'types (phone tests)': ['typescript', '-p', 'tests/phone'],
  tests: ['vitest', 'run', '--reporter=dot', ...paths],
};

const run = ([name, [command, ...args]]) =>
  new Promise((resolve) => {
    const started = Date.now();
    let output = '';
    const child = spawn(process.execPath, [commandOf(command), ...args], {
      cwd: root,
      env: { ...process.env, NO_COLOR: '1' },
    });
    child.stdout.on('data', (data) => (output += data));
    child.stderr.on('data', (data) => (output += data));
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1);
      console.log(`${code ? '✗' : '✓'} ${name} (${seconds} s)`);
      if (code || name === 'tests') console.log(output.trim());
      resolve(code === 0);
    });
  });

const results = await Promise.all(Object.entries(jobs).map(run));
process.exit(results.every(Boolean) ? 0 : 1);
