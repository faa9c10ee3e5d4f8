const { transform, ...preset } = require('jest-expo/android/jest-preset');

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
  moduleNameMapper: { ...preset.moduleNameMapper, '^@/(.*)$': '<rootDir>/src/$1' },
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
  maxWorkers: 3,
  // A worker that has grown is replaced between two files: in the end it would need longer to go than Jest waits.
  workerIdleMemoryLimit: '300MB',
  testTimeout: 240_000,
};
