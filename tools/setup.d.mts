/**
 * Gives TypeScript callers the types of some functions in setup.mjs.
 */
export function buildEmptyPage(): string;
export function buildServer(): void;
export function buildWeb(): void;
export function commandOf(name: string): string;
export function whenChanged(mark: string, paths: string[], work: () => void): void;
