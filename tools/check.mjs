// Lint, types and unit tests side by side: run before every commit.
import { commandOf, gatherTexts, sideBySide } from './setup.mjs';

// Done before the jobs start, since they run side by side.
gatherTexts();

/**
 * Paths given on the command line narrow lint and tests; the type checks still take their whole
 * projects.
 */
const paths = process.argv.slice(2);
const jobs = {
  lint: ['@biomejs/biome', 'check', '--error-on-warnings', ...(paths.length ? paths : ['.'])],
  'types (phone)': ['typescript', '-p', 'tsconfig.json'],
  'types (browser)': ['typescript', '-p', 'tsconfig.web.json'],
  'types (server)': ['typescript', '-p', 'tsconfig.server.json'],
  'types (phone tests)': ['typescript', '-p', 'tests/phone'],
  tests: ['vitest', 'run', '--reporter=dot', ...paths],
};

// The first word of each job names its package, which commandOf resolves; the rest are its
// arguments.
await sideBySide(
  Object.entries(jobs).map(([name, [command, ...args]]) => ({
    name,
    args: [commandOf(command), ...args],
    isQuiet: name !== 'tests',
  })),
);
