export const FEATURES_OFF: string[];
export function browserPath(): string | undefined;
export function launchOptions(...args: string[]): { executablePath?: string; args: string[] };
