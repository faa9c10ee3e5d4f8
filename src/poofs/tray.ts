import { accountSignal } from '@/core/account';
import { request } from '@/core/api';
import { joined } from '@/core/joined';
import { onSignOut } from '@/core/session/signOutTasks';
import { createStore } from '@/core/store';
import { createCalls } from '@/core/wanted';
import { createEvent } from '@/platform/event';
import { BOOFS, type BoofGroup, type TrayAnswer } from './boof';

export interface BoofsTray extends TrayAnswer {
  loaded: boolean;
}

const EMPTY: BoofsTray = {
  canCreate: false,
  maxActivePerDay: 8,
  authors: [],
  activeReplyThreads: [],
  loaded: false,
};
const tray = createStore(EMPTY);
const calls = createCalls();

export const useBoofsTray = tray.use;

export const authorBoofGroup = (userId: string | null | undefined, held = tray.get()): BoofGroup | null =>
  (userId && held.authors.find((group) => group.userId === userId)) || null;

export function unseenBoofCount(userId: string | null | undefined, held = tray.get()): number {
  const group = userId && held.authors.find((each) => each.userId === userId && !each.isOwn);
  return group ? group.unseenCount : 0;
}

export const findBoofGroupByBoofId = (boofId: string): BoofGroup | null =>
  tray.get().authors.find((group) => group.boofs.some(({ id }) => id === boofId)) ?? null;

const empty = () => tray.set(EMPTY);

async function load(): Promise<void> {
  const wanted = calls.begin();
  const answer = await request<Partial<TrayAnswer>>(BOOFS);
  if (!wanted()) return;
  // However this account ends: the next one on the device must not see whom it knows.
  accountSignal().addEventListener('abort', empty, { once: true });
  tray.set({
    canCreate: Boolean(answer.canCreate),
    maxActivePerDay: answer.maxActivePerDay || EMPTY.maxActivePerDay,
    authors: answer.authors ?? [],
    activeReplyThreads: answer.activeReplyThreads ?? [],
    loaded: true,
  });
}

/** Answers whether it succeeded. A failure leaves the tray as it was. */
export const refreshBoofsTray = joined(() =>
  load().then(
    () => true,
    () => false,
  ),
);

/** A refresh that is under way may still answer with what was before the change, so one more follows it. */
export const refreshAfterChange = refreshBoofsTray.afresh;

export interface OpenBoofRequest {
  boofId: string;
  /** Asks for this viewer's reply thread in place of the Poof. */
  viewerId: string | null;
}

let pending: OpenBoofRequest | null = null;
const opening = createEvent<[asked: OpenBoofRequest]>();

/** Asks the timeline to open a Poof. The request waits until it is taken: the timeline may be yet to come. */
export function requestOpenBoof(boofId: string, viewerId?: string | null): void {
  const asked = { boofId, viewerId: viewerId || null };
  pending = asked;
  opening.tell(asked);
}

export function consumePendingOpenBoof(): OpenBoofRequest | null {
  const asked = pending;
  pending = null;
  return asked;
}

export const isThreadAsked = () => Boolean(pending?.viewerId);

export const onOpenBoofRequest = opening.on;

export function clearBoofsForSignOut(): void {
  pending = null;
  calls.drop();
  empty();
}
onSignOut(clearBoofsForSignOut);
