export function buildWeb(): void;
export function browserPath(): string | undefined;
