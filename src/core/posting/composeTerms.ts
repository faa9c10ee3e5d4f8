import { createRemoteSource } from '@/core/data/remoteSource';

/** Answers what this person may post, and how much of it. */
export const COMPOSE_TERMS = '/api/mobile/compose';

export const TERMS_COPY = 'compose';

/** Has the terms at hand before the first composer opens: that may be without a connection. */
export async function fetchTermsAhead(userId: string): Promise<void> {
  const source = createRemoteSource(COMPOSE_TERMS, undefined, { userId, name: TERMS_COPY });
  if (!source.store.get().fetchedAt) await source.reload();
}
