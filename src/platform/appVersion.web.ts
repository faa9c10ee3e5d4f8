declare const process: { env: { APP_MANIFEST?: { version?: string } } };

// The bundler puts the build settings in this place.
export const appVersion = process.env.APP_MANIFEST?.version ?? '1.0.0';
