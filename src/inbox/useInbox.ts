/*
 * Runs the inbox: it fetches the first page, joins earlier pages to it by cursor and lays two
 * local layers over them, the requests answered here and the ids marked as read. Those layers let
 * the list change before the server's next page arrives. Every page passes through
 * `reconcileNotificationPage` first. Answering and marking as read are separate actions with their
 * own busy state, but both put their failure into the same `error`. The first page is refreshed
 * when the inbox is shown, on news, and by polling while it lists a friend request.
 */
import { useEffect, useMemo, useState } from 'react';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { playUiSound } from '@/core/audio/sounds';
import { usePages } from '@/core/data/pages';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { useLatest } from '@/core/latest';
import { useNews } from '@/core/news/useNews';
import { announceAudienceChanged } from '@/core/posting/postEvents';
import { startPolling, whileActive } from '@/core/time/poller';
import { useWhenLeft } from '@/core/time/whileShown';
import { type AnsweredRequest, listingOf } from './listing';
import type { NotificationItem, NotificationPage, SentReading } from './notification';
import { INBOX_PATH, isGone, reconcileNotificationPage, respondToFriendRequest } from './requests';

const WATCH_REQUESTS_EVERY = 15_000;

/**
 * An empty cursor and a missing one both become `null`, the one sign that nothing earlier is left.
 */
const toPage = ({ notifications, nextCursor }: NotificationPage) => ({
  items: notifications,
  next: nextCursor || null,
});

/**
 * The cursor is encoded because a character such as `&` or `+` in it would otherwise change the
 * query.
 */
async function earlierPage(cursor: string) {
  const page = await request<NotificationPage>(`${INBOX_PATH}?before=${encodeURIComponent(cursor)}`);
  return toPage(await reconcileNotificationPage(page));
}

export function useInbox() {
  const first = useRemote<NotificationPage>(INBOX_PATH, reconcileNotificationPage);
  const { data, refresh, reload } = first;
  const { busy, error, run, setError } = useAction();
  const reading = useAction();
  const pages = usePages({
    subject: INBOX_PATH,
    first: data && toPage(data),
    load: earlierPage,
    keyOf: ({ id }: NotificationItem) => id,
    fallback: "Couldn't load earlier notifications.",
  });
  // Kept by notification id, together with the item itself, so an answer doesn't depend on the
  // page still containing it.
  const [answered, setAnswered] = useState<ReadonlyMap<string, AnsweredRequest>>(new Map());
  const [markedRead, setMarkedRead] = useState<ReadonlySet<string>>(new Set());
  // The request answered last. It ties both the busy state and a failure to one row.
  const [latestId, setLatestId] = useState<string | null>(null);

  useRefreshWhenShown(refresh);
  useNews('inbox', refresh);
  // Also behind another tab: a request that is withdrawn must not wait here to be accepted.
  const hasRequests = data?.notifications.some(({ type }) => type === 'friend_request');
  // Depends on whether there are requests, not on the page itself, so a refresh that still lists
  // one doesn't restart the timer. What `whileActive` returns serves as the clean-up.
  useEffect(
    () => (hasRequests ? whileActive(() => startPolling(refresh, WATCH_REQUESTS_EVERY, false)) : undefined),
    [hasRequests, refresh],
  );
  // Builds a new map with new answers; changing the held ones in place would not make `entries`
  // compute again.
  const letAnsweredGo = () =>
    setAnswered((held) => new Map([...held].map(([id, answer]) => [id, { ...answer, stays: false }])));
  useWhenLeft(letAnsweredGo);

  const entries = useMemo(() => {
    // Only items marked here are copied; the others keep their identity.
    const items = pages.items.map((item) => (markedRead.has(item.id) ? { ...item, read: true } : item));
    return listingOf(items, answered);
  }, [pages.items, markedRead, answered]);

  const respond = useLatest((item: NotificationItem, accept: boolean) =>
    run(async () => {
      // Adds to the map held at that moment, so an answer recorded meanwhile isn't lost.
      const record = (accepted: boolean, stays: boolean) =>
        setAnswered((held) => new Map(held).set(item.id, { item, accepted, stays }));
      // Set before the request goes out, so that `respondingId` names this row while it is busy.
      setLatestId(item.id);
      try {
        await respondToFriendRequest(item.actorId, accept, item.requestId);
        announceAudienceChanged();
        record(accept, true);
        if (accept) playUiSound('friend_added');
      } catch (failure) {
        // The request no longer stands, so it is recorded as not accepted, even if "accept" was
        // tapped, and the list is fetched again. The failure is still thrown afterwards, for `run`
        // to report.
        if (isGone(failure)) {
          record(false, false);
          await refresh();
        }
        throw failure;
      }
    }),
  );

  const markAllRead = () =>
    reading.run(
      async () => {
        // Forgets the last answered request, so that a failure of this action isn't shown on that
        // row.
        setLatestId(null);
        setError(null);
        const body: SentReading = { action: 'read' };
        await request(INBOX_PATH, { method: 'POST', body, again: true });
        // Reached only once the server has agreed. It marks the items of the list as it was at the
        // tap, before the reload brings the new page.
        setMarkedRead(new Set(pages.items.map(({ id }) => id)));
        letAnsweredGo();
        await reload();
      },
      { onError: setError, quiet: true },
    );

  // A notice above the list would move it: whoever tried again would answer somebody else.
  const failedId = error && entries.some(({ item }) => item.id === latestId) ? latestId : null;

  return {
    entries,
    now: first.fetchedAt,
    loading: first.loading,
    reloading: first.loading && data !== null,
    loadingEarlier: pages.loading,
    hasEarlier: data !== null && !pages.complete,
    loadError: first.error,
    /** Of what was tapped, unless a friend request tells it. */
    error: (failedId ? null : error) ?? pages.error,
    failedId,
    failure: failedId && error,
    respondingId: busy ? latestId : null,
    respond,
    markAllRead,
    markingRead: reading.busy,
    /** A failed answer to a request is given again by its own button. */
    retry: first.error ? reload : pages.error && !error ? pages.retry : undefined,
    // `pages.retry` serves both the first try and a repeated one. An old failure is cleared first,
    // as it would hide one from the pages.
    loadEarlier() {
      setError(null);
      void pages.retry();
    },
    // A pull is ignored while an earlier page loads. Otherwise the answered requests are let go
    // and the pages reset before the first page is loaded anew.
    pullToRefresh() {
      if (pages.loading) return;
      setError(null);
      letAnsweredGo();
      pages.reset();
      void reload();
    },
  };
}

export type Inbox = ReturnType<typeof useInbox>;
