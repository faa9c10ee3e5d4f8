export function buildEmptyPage(): string;
export function buildWeb(): void;
export function commandOf(name: string): string;
