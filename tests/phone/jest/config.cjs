/**
 * Tunes the Android preset of jest-expo for tests that drive the app against real servers. Files
 * ending in .phone.tsx go through the transformer, resolver and environment of this folder, while
 * global setup and teardown hold the servers. The simulated device loads before the test
 * framework, its clock after it.
 */
const { transform, ...preset } = require('jest-expo/android/jest-preset');

/**
 * Relies on the preset's order, in which the pattern to change comes first. If that one held no
 * '.pnpm', replace would return it unchanged and without an error.
 */
const [packagesLeftAsTheyAre, ...alsoLeft] = preset.transformIgnorePatterns;

module.exports = {
  ...preset,
  id: 'zemb-phone',
  rootDir: '../../..',
  roots: ['<rootDir>/src', '<rootDir>/tests/phone'],
  testMatch: ['**/*.phone.tsx'],
  transform: { ...transform, '\\.[jt]sx?$': require.resolve('./transform.cjs') },
  transformIgnorePatterns: [packagesLeftAsTheyAre.replace('.pnpm', '@noble'), ...alsoLeft],
  resolver: require.resolve('./resolver.cjs'),
  moduleNameMapper: {
    ...preset.moduleNameMapper,
    '^@/(.*)$': '<rootDir>/src/$1',
    '^stacktrace-js$': require.resolve('./mocks.cjs'),
  },
  globalSetup: require.resolve('./startServers.ts'),
  globalTeardown: require.resolve('./stopServers.ts'),
  testEnvironment: require.resolve('./environment.ts'),
  setupFiles: [
    ...preset.setupFiles,
    'react-native-gesture-handler/jestSetup',
    ...['network', 'system', 'notifications', 'media'].map(
      (part) => `<rootDir>/tests/phone/device/${part}.ts`,
    ),
  ],
  setupFilesAfterEnv: ['<rootDir>/tests/phone/device/clock.ts'],
  watchPlugins: [],
  maxWorkers: 2,
  testTimeout: 240_000,
};
