import { createRemoteSource, recallAnswer } from '@/core/data/remoteSource';

/** Answers what this person may post, and how much of it. */
export const COMPOSE_TERMS = '/api/mobile/compose';

export const TERMS_COPY = 'compose';

/** Which kinds of posts there are; a missing one counts as off. */
export interface ComposeFeatures {
  photo_posts?: boolean;
  listening_to?: boolean;
  watching_something?: boolean;
  place_checkin?: boolean;
}

/** Has the terms at hand before the first composer opens: that may be without a connection, or on a line that hangs. */
export async function fetchTermsAhead(userId: string): Promise<ComposeFeatures | undefined> {
  const copy = { userId, name: TERMS_COPY };
  const source = () => createRemoteSource<{ features: ComposeFeatures }>(COMPOSE_TERMS, undefined, copy);
  const reading = source().refresh();
  await recallAnswer(COMPOSE_TERMS, copy);
  if (!source().store.get().data) await reading;
  return source().store.get().data?.features;
}
