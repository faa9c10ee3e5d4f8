declare const process: { env: { APP_MANIFEST?: string } };

// The bundler puts the build settings in this place, as JSON.
export const appVersion: string = JSON.parse(process.env.APP_MANIFEST ?? '{}').version ?? '1.0.0';
