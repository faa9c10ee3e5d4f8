import { request } from '@/core/api';
import { failureMessage } from '@/core/failure';
import { sendingKey } from '@/core/outgoing/key';
import { announcePosted } from '@/core/posting/postEvents';
import { postingStatus } from '@/core/posting/postingStatus';
import { uploadImage } from '@/core/uploads';
import type { CopyChooser } from '@/design/copy';
import { files } from '@/platform/storage/files';
import type { FeedRow } from './feedRow';
import { type Post, postPath } from './post';

type Copy = CopyChooser['copy'];
type Shareable = Partial<Pick<Post, 'authorId' | 'isBroadcast' | 'authorAllowsRezemb' | 'audience'>>;

const SERVER_TARGETS: ReadonlySet<string> = new Set(['track', 'movie', 'show', 'episode', 'book', 'game']);

/** Whether a post may be shared to the viewer's timeline. */
export function canSharePost(post: Shareable, viewerId: string | null): boolean {
  if (viewerId && viewerId === post.authorId) return true;
  if (post.isBroadcast === true || post.authorAllowsRezemb === false) return false;
  return !post.audience || post.audience === 'friends' || post.audience === 'everyone';
}

/** The same for a row, where re-posts and places stay what they are. */
export const canRezembRow = (row: FeedRow, viewerId: string | null): boolean =>
  !row.isRezemb && !row.isLocation && canSharePost(row, viewerId);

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

export function takeInstantShare(postId: string): boolean {
  const asked = instantShare === postId;
  instantShare = null;
  return asked;
}

/** Runs a share behind the posting pill, which tells how it went. */
async function share(copy: Copy, send: () => Promise<void>): Promise<boolean> {
  const status = postingStatus.begin(copy('Sharing to timeline…', 'جاري المشاركة في التايم لاين…'));
  try {
    await send();
  } catch (failure) {
    status.markFailed(
      failureMessage(failure, copy("Couldn't share to timeline.", 'ما قدرنا نشاركها في التايم لاين.')),
    );
    return false;
  }
  status.markSent(copy('Shared to timeline', 'تمت المشاركة في التايم لاين'));
  announcePosted();
  return true;
}

export const rezembOnServer = (postId: string, copy: Copy): Promise<boolean> =>
  share(copy, async () => {
    await request(`${postPath(postId)}/rezemb`, { method: 'POST' });
  });

/** Shares a post as a picture of it, with its author tagged. */
export function postShareCard(
  png: Uint8Array,
  post: Post,
  viewerId: string | null,
  copy: Copy,
): Promise<boolean> {
  const author = post.authorId && post.authorId !== viewerId ? post.authorId : undefined;
  const username = author && post.authorCardUsername !== false && post.username?.trim();
  return share(copy, async () => {
    const uri = `${files.cache}zemb-rezemb-${Date.now()}.png`;
    await files.write(uri, png);
    const imageUrl = await uploadImage({ uri, mimeType: 'image/png', fileName: 'share-card.png' });
    await request('/api/mobile/posts', {
      method: 'POST',
      body: {
        kind: 'photo',
        body: username ? `@${username}` : '',
        imageUrl,
        audience: 'friends',
        title: 'rezemb',
        // What is hidden until a tap is hidden on its picture too.
        spoiler: post.spoiler === true || undefined,
        taggedUserIds: author && [author],
        idempotencyKey: sendingKey('android-rezemb-'),
      },
    });
  });
}
