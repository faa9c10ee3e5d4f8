import { offerQueue } from '@/android/offline/offerQueue';
import { sendNow } from '@/android/offline/outbox';
import type { QueuedPost } from '@/android/offline/queuedPost';
import { accountGeneration } from '@/core/account';
import { request } from '@/core/api';
import { failureMessage, unreachable } from '@/core/failure';
import { sendingKey } from '@/core/outgoing/key';
import { announcePosted } from '@/core/posting/postEvents';
import { postingStatus } from '@/core/posting/postingStatus';
import type { CopyChooser } from '@/design/copy';
import { files } from '@/platform/storage/files';
import type { FeedRow } from './feedRow';
import { type Post, postPath } from './post';

type Copy = CopyChooser['copy'];

const SERVER_TARGETS: ReadonlySet<string> = new Set(['track', 'movie', 'show', 'episode', 'book', 'game']);

/** Whether the server makes this re-post; others go as a picture of the post. */
export function rezembesOnServer(row: FeedRow, viewerId: string | null): boolean {
  if (!row.authorId || row.authorId === viewerId) return false;
  const { targetType } = row;
  if (targetType) return SERVER_TARGETS.has(targetType);
  const hasMedia = row.photos.length > 0 || row.video || row.voice;
  return row.kind === 'post' && !hasMedia && !row.isCheckin && row.body.trim() !== '';
}

let instantShare: string | null = null;

/** An address can be opened by any link, and again by a reload. So only a tap in the app has a card posted unasked. */
export function askInstantShare(postId: string): void {
  instantShare = postId;
}

/** A question alone: React may draw a screen twice before it stands. */
export const isInstantShareAsked = (postId: string): boolean => instantShare === postId;

/** The screen that has opened calls it. */
export function forgetInstantShare(): void {
  instantShare = null;
}

/** Runs a share behind the posting pill, which tells how it went. What failed may still find another way. */
async function share(
  copy: Copy,
  send: () => Promise<unknown>,
  otherwise = async (_failure: unknown) => false,
): Promise<boolean> {
  const status = postingStatus.begin(copy('Sharing to timeline…', 'جاري المشاركة في التايم لاين…'));
  try {
    await send();
  } catch (failure) {
    status.markFailed(
      failureMessage(failure, copy("Couldn't share to timeline.", 'ما قدرنا نشاركها في التايم لاين.')),
    );
    return otherwise(failure);
  }
  status.markSent(copy('Shared to timeline', 'تمت المشاركة في التايم لاين'));
  announcePosted();
  return true;
}

export const rezembOnServer = (postId: string, copy: Copy): Promise<boolean> =>
  share(copy, () =>
    request(`${postPath(postId)}/rezemb`, {
      method: 'POST',
      keepalive: true,
      again: true,
      chooses: 'rezemb',
    }),
  );

/** The keys, by post, of shares that may have arrived although no answer came. Another tap means the same share. */
const unconfirmed = new Map<string, string>();

/** Shares a post as a picture of it, with its author tagged. Answers whether it is out, or waits for a connection. */
export async function postShareCard(
  png: Uint8Array,
  post: Post,
  viewerId: string | null,
  copy: Copy,
): Promise<boolean> {
  const author = post.authorId && post.authorId !== viewerId ? post.authorId : undefined;
  const username = author && post.authorCardUsername !== false && post.username?.trim();
  const key = unconfirmed.get(post.id) ?? sendingKey('android-rezemb-');
  unconfirmed.set(post.id, key);
  const picture = {
    uri: `${files.cache}zemb-${key}.png`,
    mimeType: 'image/png',
    fileName: 'share-card.png',
  };
  const record: QueuedPost = {
    id: key,
    createdAt: Date.now(),
    path: '/api/mobile/posts',
    body: {
      kind: 'photo',
      body: username ? `@${username}` : '',
      imageUrl: picture.uri,
      audience: 'friends',
      title: 'rezemb',
      pictureOf: post.id,
      // A spoiler is hidden on its picture too.
      spoiler: post.spoiler === true || undefined,
      taggedUserIds: author ? [author] : undefined,
      idempotencyKey: key,
    },
    photos: [picture],
    preview: post.body,
  };
  const userId = viewerId ?? '';
  const generation = accountGeneration();
  async function send() {
    await files.write(picture.uri, png);
    await sendNow(userId, record, generation);
  }
  const isDone = await share(
    copy,
    send,
    async (failure) => unreachable(failure) && offerQueue(userId, generation, record, copy),
  );
  if (isDone) unconfirmed.delete(post.id);
  return isDone;
}
