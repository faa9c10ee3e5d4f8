/** A page runs for as long as it is open, and no longer. */
export async function stayRunning(): Promise<void> {}

export async function stopRunning(): Promise<void> {}

export function whenStanding(_work: () => Promise<void>): void {}
