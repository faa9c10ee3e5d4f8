/*
 * Posts an `open` request to the support address and replaces this page with the thread whose id
 * comes back. Until then it shows a loading state, or a notice with a retry if the request failed.
 * The request starts on focus, from the retry button, or when the connection returns after a
 * failure.
 */
import { useRouter } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { isOffline, onConnection } from '@/core/connection';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { useInFront } from '@/core/shell/inFront';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { SUPPORT, SUPPORT_NAME, type SupportOpening } from './conversation';

const OPEN: SupportOpening = { action: 'open' };

/** Asks for the member's thread and gives way to it, so that going back skips this page. */
export function SupportEntry() {
  const router = useRouter();
  const inFront = useInFront();
  const { run } = useAction();
  // The action's own error would vanish while the next try runs.
  const [failure, setFailure] = useState<string | null>(null);

  const open = useCallback(
    () =>
      run(
        async (wanted) => {
          const { threadId } = await request<{ threadId: string }>(SUPPORT, { method: 'POST', body: OPEN });
          // The answer may come after the member has moved on, and replacing then would swap out a
          // different page.
          if (wanted() && inFront()) router.replace({ pathname: '/support/[id]', params: { id: threadId } });
        },
        { fallback: 'Could not open Support.', onError: setFailure, quiet: true },
      ),
    [run, router, inFront],
  );
  useFocusEffect(useCallback(() => void open(), [open]));
  // Without a failure a returning connection does nothing, so a running first try isn't doubled.
  useEffect(() => onConnection(() => !isOffline() && failure && open()), [failure, open]);

  return (
    <Page title={SUPPORT_NAME}>{failure ? <Notice message={failure} retry={open} /> : <Loading />}</Page>
  );
}
