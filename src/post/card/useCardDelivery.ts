/*
 * Sends a drawn card to one of three places and closes the editor where that is due. `deliver`
 * picks the way and runs it through one shared action, so a second delivery cannot start while the
 * first is busy. When a post is held, `stillShared` is awaited before the card is captured. In
 * instant mode an effect makes the timeline delivery by itself once the card is drawn.
 */
import { useRouter } from 'expo-router';
import { type RefObject, useEffect, useRef } from 'react';
import type { View } from 'react-native';
import { seedComposer } from '@/composer/seed';
import { useAction } from '@/core/action';
import { useLatest } from '@/core/latest';
import { useSession } from '@/core/session';
import { captureCard } from '@/design/capture';
import { ask } from '@/design/controls/alert';
import { type CopyChooser, useCopy } from '@/design/copy';
import { shareCard } from '@/media/share';
import { files } from '@/platform/storage/files';
import type { FeedRow } from '@/timeline/feedRow';
import type { Post } from '@/timeline/post';
import { isForAllFriends } from '@/timeline/postRights';
import { postShareCard, rezembesOnServer, rezembOnServer } from '@/timeline/repost';
import { stillShared } from '../stillShared';

interface Delivery {
  card: RefObject<View | null>;
  row: FeedRow;
  /** Needed to share to the timeline. */
  post?: Post;
  /** With `instant` the card is shared as soon as it is drawn. */
  timeline?: { viewerId: string; instant: boolean };
  isDrawn: boolean;
  close(): void;
}

/**
 * The time in the name keeps a new picture from overwriting an earlier one in the cache.
 */
const cardFileName = () => `zemb-post-card-${Date.now()}.png`;

const askWhetherAll = (copy: CopyChooser['copy']) =>
  ask({
    title: copy('Share it with all your friends?', 'نشاركها مع كل أصدقائك؟'),
    message: copy(
      'Not all of them can see this post now. On your timeline, they all will.',
      'مو كلهم يشوفون هالمنشور الحين، وفي التايم لاين بيشوفونه كلهم.',
    ),
    no: copy('Cancel', 'إلغاء'),
    yes: copy('Share with all', 'شاركها مع الكل'),
  });

/** Where the picture of a card can go: to the timeline, the composer or another app. */
export function useCardDelivery({ card, row, post: held, timeline, isDrawn, close }: Delivery) {
  const { copy } = useCopy();
  const router = useRouter();
  const { userId } = useSession();
  const action = useAction();
  const ready = isDrawn && !action.busy;

  async function toTimeline() {
    if (!timeline || !held) return;
    const { viewerId, instant } = timeline;
    // This way needs no picture, so it returns before anything is captured, and it closes only if
    // the server call succeeds.
    if (rezembesOnServer(row, viewerId)) return (await rezembOnServer(row.id, copy)) && close();
    const post = await stillShared(held, userId);
    const isNews = post.authorId === viewerId && !isForAllFriends(post);
    // The question is put only to a post's own writer when not all friends can see it. After a no,
    // an instant delivery closes, while an opened editor stays as it was.
    if (isNews && !(await askWhetherAll(copy))) return instant ? close() : undefined;
    if (await postShareCard(await captureCard(card), post, viewerId, copy)) close();
  }

  async function toComposer() {
    const post = held && (await stillShared(held, userId));
    const uri = files.cache + cardFileName();
    // The file has to be written before the composer is seeded with its address.
    await files.write(uri, await captureCard(card));
    seedComposer({
      photo: {
        uri,
        mimeType: 'image/png',
        fileName: 'zemb-post-card.png',
        pictureOf: post?.id,
      },
      spoiler: row.isSpoiler,
      // What was for a few is not for all friends unless its writer says so.
      part: !post || isForAllFriends(post) ? undefined : { audience: post.hidden ? 'lock' : post.audience! },
    });
    close();
    router.push({ pathname: '/composer', params: { kind: 'photo' } });
  }

  async function toOtherApps() {
    // The result is not used; the wait matters because a rejection here ends the delivery before
    // anything is shared.
    if (held) await stillShared(held, userId);
    await shareCard(card, cardFileName(), 'Share card');
  }

  const deliver = useLatest((target: 'timeline' | 'composer' | 'share') => {
    const way = { timeline: toTimeline, composer: toComposer, share: toOtherApps }[target];
    // A call made before the card is drawn, or during another delivery, is dropped and not queued.
    if (ready) void action.run(way, { fallback: 'Could not share this card.' });
  });

  // Read at the first render only; a later change of `timeline.instant` has no effect.
  const instant = useRef(timeline?.instant === true);
  useEffect(() => {
    if (!instant.current || !ready) return;
    // Waits one frame after the card is ready. The flag is cleared inside the frame, so a
    // cancelled frame leaves it set and the effect can try again. Once cleared, it stops a second
    // delivery when `ready` turns true again after the action ends.
    const frame = requestAnimationFrame(() => {
      instant.current = false;
      deliver('timeline');
    });
    return () => cancelAnimationFrame(frame);
  }, [ready, deliver]);

  return { ...action, ready, deliver };
}
