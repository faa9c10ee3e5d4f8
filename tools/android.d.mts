export function missing(env: NodeJS.ProcessEnv, nodeVersion?: string, java?: number): string | undefined;
/** Each a file, what stands there, and what has to. */
export const MENDS: [file: string, lack: string, mended: string][];
export function completePackages(): void;
