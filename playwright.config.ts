import { defineConfig } from '@playwright/test';
import { FEATURES_OFF, launchOptions } from './tools/browser.mjs';

/** A test's page lives for seconds: of its code, only what runs very often is worth the work of optimising it. */
const LATE_OPTIMISING = [
  '--invocation-count-for-maglev=4000',
  '--invocation-count-for-turbofan=20000',
  '--no-profile-guided-optimization',
];

export default defineConfig({
  testDir: 'tests',
  globalSetup: './tests/build.ts',
  // A story of more than a minute stays out of `npm test`: `LONG=1 npx playwright test`.
  testMatch: process.env.LONG ? '**/*.long.ts' : '**/*.test.ts',
  testIgnore: '**/tests/phone/**',
  outputDir: 'test-results/browser',
  // Every worker has a server of its own, and every test an empty store: any of them run side by side.
  workers: '75%',
  fullyParallel: true,
  // Limits are there to end a test that hangs, as in the unit tests: a busy machine is ten times slower.
  timeout: 180_000,
  expect: { timeout: 30_000 },
  reporter: [['list']],
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    locale: 'en-GB',
    // A made-up camera and microphone that are granted unasked, and calls between two pages of one machine.
    launchOptions: {
      ...launchOptions(
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        '--allow-loopback-in-peer-connection',
        // The pages of one profile share a process, which `tests/devices.ts` keeps for the next test.
        '--renderer-process-limit=1',
        // It has compiled the scripts before: a page need not do so ahead as they arrive, nor write the code to the disk.
        `--disable-features=${[...FEATURES_OFF, 'ScriptStreaming']}`,
        '--v8-cache-options=none',
        `--js-flags=${LATE_OPTIMISING.join(' ')}`,
      ),
      // People's browsers show them.
      ignoreDefaultArgs: ['--hide-scrollbars'],
    },
    // A trace costs a third of a test's time: ask for one with `--trace on`.
    screenshot: 'only-on-failure',
  },
});
