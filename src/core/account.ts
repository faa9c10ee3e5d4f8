export interface AccountScope {
  generation: number;
  /** Fires when the account changes. */
  signal: AbortSignal;
}

let generation = 0;
let currentUser: string | null = null;
let controller = new AbortController();

/** Ends everything that reads for the old account. Only the sign-in state calls this. */
export function changeAccount(userId: string | null): number {
  const ended = controller;
  controller = new AbortController();
  currentUser = userId;
  generation += 1;
  ended.abort();
  return generation;
}

/** The signed-in user's id. */
export const currentAccount = (): string | null => currentUser;

/** Grows with every change of account, two sign-ins of one user included. */
export function accountGeneration(): number {
  return generation;
}

/** Gives the question whether the account has stayed the same since: ask it after every wait. */
export function sameAccount(): () => boolean {
  const begun = generation;
  return () => generation === begun;
}

export function accountSignal(): AbortSignal {
  return controller.signal;
}

/** For work that must end with its account: nothing when the user is not the signed-in one. */
export function accountScope(userId: string): AccountScope | undefined {
  return userId === currentUser ? { generation, signal: controller.signal } : undefined;
}

/** A user id as keys of the secure store spell it. */
export const accountCode = (userId: string): string =>
  Array.from(userId, (letter) => letter.codePointAt(0)!.toString(16)).join('');
