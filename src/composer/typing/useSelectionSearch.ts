/*
 * Searches for what is typed after a short pause and reports the results along with whether a
 * search is under way. A change of kind, source or query starts over, with the return value of
 * askAfterPause serving as the effect's cleanup.
 */
import { useEffect, useState } from 'react';
import { useLatest } from '@/core/latest';
import { askAfterPause } from '@/core/time/debounce';
import type { ComposeSelection } from '../draft/selection';
import { findBooks } from '../slots/bookSearch';
import { type CandidateSearch, findCandidates } from '../slots/candidates';

const PAUSE_MS = 300;

interface Found {
  /** Undefined until an answer is there. */
  results?: readonly ComposeSelection[];
  searching: boolean;
}

const NOTHING: Found = { searching: false };

export const isForBooks = ({ kind, source }: Omit<CandidateSearch, 'query'>) =>
  kind === 'watching' && source === 'book';

/** The songs, titles, games or books that fit what is being typed. */
export function useSelectionSearch(
  { kind, source, query }: CandidateSearch,
  onFailure: (failure: unknown) => void = () => {},
): Found {
  const [found, setFound] = useState(NOTHING);
  // The default callback is a new function on each render. As a direct dependency it would restart
  // the search every time.
  const fail = useLatest(onFailure);

  useEffect(() => {
    if (query.trim() === '') return setFound(NOTHING);
    // Drops the earlier results before the pause begins, so they don't stand under a query they
    // were not found for.
    setFound({ searching: true });
    return askAfterPause(
      PAUSE_MS,
      (signal) =>
        isForBooks({ kind, source })
          ? findBooks({ query }, signal)
          : findCandidates({ kind, source, query }, signal),
      (results) => setFound({ results, searching: false }),
      (failure) => {
        setFound(NOTHING);
        fail(failure);
      },
    );
  }, [kind, source, query, fail]);
  return found;
}
