declare const process: { env: { APP_MANIFEST?: string } };

// The bundler puts the build settings in this place, as a text.
const manifest: { version?: string; android?: { versionCode?: number } } = JSON.parse(
  process.env.APP_MANIFEST ?? '{}',
);

export const appVersion = manifest.version ?? '1.0.0';
export const appBuild = manifest.android?.versionCode ?? 1;
