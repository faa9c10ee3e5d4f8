import { useCallback, useEffect, useMemo, useState } from 'react';
import { sameAccount } from '@/core/account';
import { useAction } from '@/core/action';
import { useFeatureFlags } from '@/core/data/features';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { hasStatus } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { useNews } from '@/core/news/useNews';
import { announcePosted, onPosted } from '@/core/posting/postEvents';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { useGoBack } from '@/core/shell/goBack';
import { useInFront } from '@/core/shell/inFront';
import { buildRow } from '@/timeline/buildRow';
import { deletePost, hearing, react, useMarked } from '@/timeline/marks/marks';
import { postPath, type ReactionKind, type Seer } from '@/timeline/post';
import type { PostDetail, PostSocial, RezembState } from './postDetail';
import { type PostChange, sendChange } from './sendChange';

const hearDetail = hearing(({ post, thread = [] }: PostDetail) => [post, ...thread]);

/** All that the post screen reads, and the one runner of its changes. */
export function usePost(id: string) {
  const path = postPath(id);
  const detail = useRemote<PostDetail>(path, hearDetail);
  const social = useRemote<PostSocial>(`${path}/social`);
  const seers = useRemote<{ seers: Seer[] }>(`${path}/seers`);
  const rezemb = useRemote<RezembState>(`${path}/rezemb`);
  const features = useFeatureFlags();
  const action = useAction();
  const run = (work: Parameters<typeof action.run>[0], deed?: string) =>
    action.run(
      async (wanted) => {
        try {
          await work(wanted);
        } catch (failure) {
          // The change may have been made although its answer was lost, or what it was about may be gone.
          void detail.refresh();
          throw failure;
        }
        // The reader has gone back, to lists that were read before this change had ended.
        if (!wanted()) announcePosted();
      },
      { deed },
    );
  // Whoever comes back has seen it here, or was told of it where they were.
  useFocusEffect(useCallback(() => action.setError(null), [action.setError]));
  // Their number comes with the post, and their faces by themselves.
  const refresh = useLatest(() => Promise.all([detail.refresh(), seers.refresh()]));
  // Others may have answered or voted.
  const lookAnew = useLatest(() => Promise.all([refresh(), social.refresh()]));
  useRefreshWhenShown(lookAnew);
  useNews('posts', lookAnew);
  // An author who adds a part to the post comes back before it is out.
  useEffect(() => onPosted(detail.refresh), [detail.refresh]);

  const built = useMemo(
    () => detail.data && buildRow(detail.data.post, detail.fetchedAt),
    [detail.data, detail.fetchedAt],
  );
  const row = useMarked(built);

  /** Sends a change and quietly fetches the post again. It waits for others, such as a like of the comment before. */
  const runAction = (to: string, body?: PostChange, method = 'POST') =>
    run(
      async () => {
        await sendChange(to, body, method).catch((failure) => {
          // Deleted by an earlier try, whose answer was lost.
          if (method !== 'DELETE' || !hasStatus(failure, 404)) throw failure;
        });
        await detail.refresh();
      },
      [method, to, JSON.stringify(body)].join(' '),
    );

  /** Shows at once and waits for no other change. The same reaction again takes it back. */
  async function reactAtOnce(reaction: ReactionKind) {
    if (!row) return;
    const isSameAccount = sameAccount();
    action.setError(null);
    try {
      await react(row, reaction);
      await refresh();
    } catch (failure) {
      if (isSameAccount()) action.fail(failure, { fallback: 'Could not save your reaction.' });
    }
  }

  /**
   * A reaction chosen in the picker shows once the server has it, like every other change of this screen. Another one
   * waits its turn: whoever has missed a face chooses again at once.
   */
  const chooseReaction = (reaction: ReactionKind) =>
    action.run(
      async () => {
        action.setError(null);
        if (row) await react(row, reaction, true);
        void refresh();
      },
      { deed: reaction },
    );

  const goBack = useGoBack();
  const inFront = useInFront();
  const deletion = useAction();
  /** Deletes the post, or its whole chain, and leaves its screen. */
  const destroy = (whole: boolean) =>
    deletion.run(
      async (wanted) => {
        await deletePost(id, whole).catch((failure) => {
          // The post may be deleted and only the answer lost: then the screen says that it is gone.
          void detail.reload();
          throw failure;
        });
        if (wanted() && inFront()) goBack();
      },
      { onError: action.setError },
    );

  const [pulling, setPulling] = useState(false);
  async function pull() {
    setPulling(true);
    action.setError(null);
    await Promise.all([detail.reload(), seers.refresh(), social.refresh()]);
    setPulling(false);
  }

  return {
    path,
    detail,
    row,
    social,
    seers,
    rezemb,
    features,
    ...action,
    run,
    runAction,
    react: reactAtOnce,
    chooseReaction,
    destroy,
    pulling,
    pull,
  };
}

export type PostState = ReturnType<typeof usePost>;
