export function missing(env: NodeJS.ProcessEnv, nodeVersion?: string, java?: number): string | undefined;
export function completePackages(): void;
