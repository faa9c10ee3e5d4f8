/**
 * Types for the script beside it, which is plain JavaScript.
 */
export const FEATURES_OFF: string[];
export function launchOptions(...args: string[]): { executablePath?: string; args: string[] };
