import { useRouter } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { useAction } from '@/core/action';
import { request, requestErrorDetail } from '@/core/api';
import { isRefusal } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { announceAudienceChanged } from '@/core/posting/postEvents';
import { useInFront } from '@/core/shell/inFront';
import { usePolling } from '@/core/time/whileShown';
import { useCalls } from '@/core/wanted';
import { useCopy } from '@/design/copy';
import { useReach } from '@/messages/state/reach';
import { stepFor } from '../friendship';
import { type ProfilePreview, profilePath, type RelationshipAction } from '../profile';
import { sendProfileAction } from '../sendAction';

const POLL_EVERY = 15_000;

/** What the card knows of a person, and what it can do about them. Every opening loads afresh. */
export function usePreview(handle: string) {
  const router = useRouter();
  const { copy } = useCopy();
  const inFront = useInFront();
  const reach = useReach();
  const calls = useCalls();
  const { busy, error: message, run, setError: setMessage } = useAction();
  const [preview, setPreview] = useState<ProfilePreview | null>(null);
  const read = useCallback(() => request<ProfilePreview>(`${profilePath(handle)}/preview`), [handle]);

  const loadFailed = useLatest((failure: unknown) => {
    setPreview(null);
    const otherwise = copy('Couldn’t load the profile.', 'ما قدرنا نحمّل الملف.');
    setMessage(failure instanceof Error ? requestErrorDetail(failure) : otherwise);
  });
  const load = useCallback(async () => {
    const wanted = calls.begin();
    setMessage(null);
    await read().then(
      (answer) => wanted() && setPreview(answer),
      (failure) => wanted() && loadFailed(failure),
    );
  }, [read, calls, setMessage, loadFailed]);
  useEffect(() => void load(), [load]);

  // Whoever asked may take the request back while the card is open.
  usePolling(
    async (wanted) => {
      const answer = await read();
      if (wanted()) setPreview(answer);
    },
    preview?.friendStatus === 'pending_in' && !busy ? POLL_EVERY : null,
    { atOnce: false },
  );

  const change = (action: RelationshipAction) =>
    run(
      async () => {
        try {
          await sendProfileAction(handle, stepFor(preview ?? {}, action));
        } catch (failure) {
          // The other person was quicker, and what is shown is out of date.
          if (isRefusal(failure)) setPreview(await read().catch(() => null));
          throw failure;
        }
        if (action === 'block') setPreview(null);
        announceAudienceChanged();
        // The deed is done even if this fails. Old buttons must not stay: a second "Follow" would undo it.
        await load();
      },
      { onError: () => setMessage(copy('That didn’t work. Try again.', 'ما ضبط، جرّب مرة ثانية.')) },
    );

  const openChat = (userId: string) =>
    run(
      async (wanted) => {
        const id = await reach({ userIds: [userId] });
        if (id && wanted() && inFront()) router.replace({ pathname: '/chat/[id]', params: { id } });
      },
      { onError: () => setMessage(copy('Couldn’t open this chat.', 'ما قدرنا نفتح المحادثة.')), quiet: true },
    );

  return { preview, message, busy, load, change, openChat };
}

export type Card = ReturnType<typeof usePreview>;
