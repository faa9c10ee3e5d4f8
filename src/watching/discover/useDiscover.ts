import { useEffect, useState } from 'react';
import { request } from '@/core/api';
import { isOffline, onConnection } from '@/core/connection';
import { failureMessage } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { askAfterPause } from '@/core/time/debounce';
import { type DiscoverPage, discoverPath, type Filters, filterKey, withNextPage } from './discoverPage';

const PAUSE = 300;

interface Held {
  key: string;
  /** The last page that came. */
  page: number;
  answer: DiscoverPage;
}

/** The titles that fit the filters, page by page. A page that failed is the next one to be asked for. */
export function useDiscover(filters: Filters) {
  const key = filterKey(filters);
  const [held, setHeld] = useState<Held | null>(null);
  const [asked, setAsked] = useState({ key, page: 1 });
  const [busy, setBusy] = useState(false);
  const [failure, setFailure] = useState('');
  if (asked.key !== key) setAsked({ key, page: 1 });
  const path = discoverPath(filters, asked.page);

  useEffect(
    () =>
      askAfterPause(
        PAUSE,
        (signal) => {
          setBusy(true);
          return request<DiscoverPage>(path, { signal });
        },
        (answer) => {
          setHeld((before) => ({
            ...asked,
            answer: before && asked.page > 1 ? withNextPage(before.answer, answer) : answer,
          }));
          setFailure('');
          setBusy(false);
        },
        (error) => {
          setFailure(failureMessage(error));
          setBusy(false);
        },
      ),
    [asked, path],
  );

  const retry = useLatest(() => setAsked({ ...asked }));
  // What failed for want of a connection is asked for again once there is one.
  useEffect(() => onConnection(() => !isOffline() && failure && retry()), [failure, retry]);

  const current = held?.key === key ? held : null;
  return {
    results: current?.answer.results,
    categories: held?.answer.categories ?? [],
    hasMore: !!current?.answer.hasMore,
    // Before the first question too: nothing is known to be missing yet.
    busy: busy || (!current && !failure),
    failure,
    loadMore: () => setAsked({ key, page: (current?.page ?? 0) + 1 }),
    retry,
  };
}
