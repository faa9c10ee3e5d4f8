import { useMemo, useState } from 'react';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useFeatureFlags } from '@/core/data/features';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { failureMessage } from '@/core/failure';
import { announceRemoved } from '@/core/posting/postEvents';
import { useGoBack } from '@/core/shell/goBack';
import { withReaction } from '@/timeline/feed/feedMerge';
import { buildRow } from '@/timeline/feedRow';
import { postPath, type ReactionKind, type Seer } from '@/timeline/post';
import type { PostDetail, PostSocial, RezembState } from './postDetail';

/** All that the post screen reads, and the one runner of its changes. */
export function usePost(id: string) {
  const path = postPath(id);
  const detail = useRemote<PostDetail>(path);
  const social = useRemote<PostSocial>(`${path}/social`);
  const seers = useRemote<{ seers: Seer[] }>(`${path}/seers`);
  const rezemb = useRemote<RezembState>(`${path}/rezemb`);
  const features = useFeatureFlags();
  const action = useAction();
  useRefreshWhenShown(detail.refresh);

  const [override, setOverride] = useState<{ value: ReactionKind | undefined }>();
  const row = useMemo(() => {
    const built = detail.data && buildRow(detail.data.post, detail.fetchedAt);
    return built && override ? withReaction(built, override.value) : built;
  }, [detail.data, detail.fetchedAt, override]);

  /** Sends a change and quietly fetches the post again. While another runs it is dropped, not queued. */
  const runAction = (to: string, body?: object, method = 'POST') =>
    action.run(async () => {
      await request(to, { method, body });
      await detail.refresh();
    });

  /** Shows at once and waits for no other change. The same reaction again takes it back. */
  async function react(reaction: ReactionKind) {
    const own = { value: reaction === row?.viewerReaction ? undefined : reaction };
    action.setError(null);
    setOverride(own);
    try {
      await request(`${path}/reactions`, { method: 'POST', body: { reaction } });
      await Promise.all([detail.refresh(), seers.refresh()]);
    } catch (failure) {
      action.setError(failureMessage(failure, 'Could not save your reaction.'));
    } finally {
      setOverride((held) => (held === own ? undefined : held));
    }
  }

  const goBack = useGoBack();
  const deletion = useAction();
  /** Deletes the post, or its whole chain, and leaves its screen. */
  const destroy = (whole: boolean) =>
    deletion.run(
      async (wanted) => {
        await request(whole ? `${path}?thread=1` : path, { method: 'DELETE' });
        announceRemoved(id);
        if (wanted()) goBack();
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
    runAction,
    react,
    destroy,
    pulling,
    pull,
  };
}

export type PostState = ReturnType<typeof usePost>;
