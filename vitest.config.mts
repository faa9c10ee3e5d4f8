import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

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
    projects: [
      { extends: true, test: { name: 'app', include: ['src/**/*.test.ts', 'tools/**/*.test.ts'] } },
      {
        extends: true,
        test: {
          name: 'server',
          include: ['server/**/*.test.ts'],
          // Loading the server's libraries anew for each file would take longer than its tests.
          isolate: false,
          setupFiles: ['tools/freshStart.ts'],
        },
      },
    ],
  },
});
