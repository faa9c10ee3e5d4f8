import { useLocalSearchParams, useRouter } from 'expo-router';
import { type RefObject, useCallback, useEffect, useRef } from 'react';
import { useFocusEffect } from '@/core/shell/focusEffect';
import type { ListRef } from '@/design/controls/List';
import type { FeedState } from './feed/useFeed';
import type { FeedRow } from './feedRow';

/** The first post in the window and where it lies, or nothing at the top. */
function placeOf(list: ListRef | null) {
  const state = list?.getState();
  const first: FeedRow | undefined = state?.data[state.start];
  if (!state || !first || state.scroll <= 0) return undefined;
  return { key: first.id, top: state.positionAtIndex(state.start), offset: state.scroll };
}

/** The reader leaves for another screen and comes back to the same place, though there are newer posts. */
export function useReturns(
  list: RefObject<ListRef | null>,
  rows: FeedState['rows'],
  setQuery: FeedState['setQuery'],
  closePicker: () => void,
) {
  const router = useRouter();
  const { q } = useLocalSearchParams<{ q?: string }>();
  const left = useRef<ReturnType<typeof placeOf>>(undefined);

  useFocusEffect(
    useCallback(() => {
      if (q === undefined) return;
      left.current = undefined;
      setQuery((held) => ({ ...held, text: q }));
      list.current?.scrollToOffset({ offset: 0, animated: false });
      router.setParams({ q: undefined });
    }, [q, setQuery, router, list]),
  );

  const before = useRef(rows);
  useEffect(() => {
    // Pinned posts stay at the top, however much is new below them.
    const known = new Set(before.current.flatMap(({ id, timelinePinned }) => (timelinePinned ? [] : id)));
    before.current = rows;
    if (known.size === 0 || rows.length === 0 || rows.some(({ id }) => known.has(id))) return;
    // None of the posts that were being read is left, so much is new: the reader begins at the top.
    left.current = undefined;
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [rows, list]);

  useFocusEffect(
    useCallback(() => {
      const restore = () => {
        const place = left.current;
        if (!place || !list.current) return;
        const { scroll, positionByKey } = list.current.getState();
        const offset = place.offset + (positionByKey(place.key) ?? place.top) - place.top;
        // A list that is sent somewhere insists on that offset for a while, even if posts arrive in front meanwhile.
        if (Math.abs(offset - scroll) >= 1) list.current.scrollToOffset({ offset, animated: false });
      };
      const frame = requestAnimationFrame(restore);
      const timer = setTimeout(restore, 450);
      return () => {
        cancelAnimationFrame(frame);
        clearTimeout(timer);
        left.current = placeOf(list.current);
        closePicker();
      };
    }, [closePicker, list]),
  );
}
