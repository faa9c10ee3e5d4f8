import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

/** A mocked module may reach into the next file of a process. */
const mocking = ['src', 'server', 'tools']
  .flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((name) => join(folder, name)),
  )
  .filter((file) => /\.test\.ts$/.test(file) && /\bvi\.(do)?[mM]ock\(/.test(readFileSync(file, 'utf8')))
  .map((file) => file.replaceAll('\\', '/'));

export default defineConfig({
  resolve: {
    alias: {
      '@': fileURLToPath(new URL('./src', import.meta.url)),
      'react-native': 'react-native-web',
    },
    extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.mjs', '.js', '.json'],
  },
  define: { __DEV__: false },
  test: {
    passWithNoTests: true,
    setupFiles: ['tools/patientWaits.ts', 'tools/otherDay.ts'],
    // Limits are there to end a test that hangs. Speed is the bench's to judge: a busy machine is ten times slower.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 60_000 } },
    projects: [
      { extends: true, test: { name: 'mocking', include: mocking } },
      {
        extends: true,
        test: {
          name: 'sharing',
          include: ['{src,server,tools}/**/*.test.ts'],
          exclude: mocking,
          // Loading the libraries anew for each file would take longer than its tests.
          isolate: false,
          setupFiles: ['tools/freshStart.ts'],
        },
      },
    ],
  },
});
