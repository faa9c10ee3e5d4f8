import { defineConfig } from '@playwright/test';

export default defineConfig({
  testDir: 'tests',
  // Every worker starts a server of its own on an empty store, so files run side by side.
  workers: process.env.CI ? 4 : 3,
  fullyParallel: false,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: [['list']],
  use: {
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
    locale: 'en-GB',
    launchOptions: { executablePath: process.env.CHROMIUM_PATH || '/usr/bin/chromium' },
    trace: 'retain-on-failure',
  },
});
