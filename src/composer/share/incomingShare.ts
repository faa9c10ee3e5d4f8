/*
 * Decides which screen a share from another app opens. Images win and go straight to a photo post;
 * otherwise the server is asked what the text and link are, and `targetOfAnswer` turns its answer
 * into a target. Answers that lack what their kind needs end as a plain thought, and a share with
 * nothing in it leads home.
 */
import { type ShareParams, sharedTitle } from '@/core/links/shareParams';
import { takeIncomingShare } from '@/platform/sharing/incomingShares';
import type { ComposerKind, PickedPhoto } from '../draft/postDraft';
import type { ComposerSeed } from '../seed';
import { findBooks } from '../slots/bookSearch';
import { resolveShare } from './shareResolution';
import type { SharedMedia, ShareResolution } from './shareTypes';

export type ShareTarget =
  | { to: 'composer'; kind: ComposerKind; seed: ComposerSeed }
  | { to: 'song'; media: SharedMedia; caption: string }
  | { to: 'home' };

const composing = (kind: ComposerKind, seed: ComposerSeed): ShareTarget => ({ to: 'composer', kind, seed });

/**
 * Empty lines drop out: "Look" and a link make two lines, a link alone makes one without a leading
 * break.
 */
const thoughtOf = (...lines: (string | undefined)[]) =>
  composing('thought', { caption: lines.filter(Boolean).join('\n') });

/**
 * The type comes from the file's ending: "file:/a.jpg" gives "a.jpg" and "image/jpeg",
 * "file:/b.png" gives "image/png".
 */
function sharedPhoto(uri: string): PickedPhoto {
  const fileName = uri.slice(uri.lastIndexOf('/') + 1);
  const ending = fileName.slice(fileName.lastIndexOf('.') + 1);
  return { uri, fileName, mimeType: `image/${ending === 'jpg' ? 'jpeg' : ending}`, asChosen: true };
}

async function targetOfAnswer(
  { kind, bookId = '', caption = '', url, media }: ShareResolution,
  shared: ShareParams,
  signal: AbortSignal,
): Promise<ShareTarget> {
  if (kind === 'book') {
    // A failed search counts as no match. The book then falls through to the next check and
    // becomes a thought of caption and link.
    const [selected] = await findBooks({ id: bookId }, signal).catch(() => []);
    if (selected) return composing('watching', { caption, selected });
  }
  if (kind !== 'listening' && kind !== 'watching') return thoughtOf(caption, url);
  if (!media) return thoughtOf(shared.text, shared.url);
  if (kind === 'listening') return { to: 'song', media, caption };

  const title = sharedTitle(media.sourceUrl);
  // Without a title read from the source address there is nothing to select, so the link goes into
  // the text.
  if (!title) return thoughtOf(caption || shared.text, media.sourceUrl);
  const selected = { ...title, title: media.title, posterPath: media.artworkUrl };
  return composing('watching', { caption, selected });
}

/** Where a share from another app leads. Whatever fails on the way, its text and link still reach a thought. */
export async function targetOfShare(shared: ShareParams, signal: AbortSignal): Promise<ShareTarget> {
  const { text, url, handle } = shared;
  const images = handle ? await takeIncomingShare(handle).catch(() => []) : [];
  if (images.length > 0) return composing('photo', { caption: text, photos: images.map(sharedPhoto) });
  if (!text && !url) return { to: 'home' };
  try {
    // The inner `await` matters: without it a rejection of `targetOfAnswer` would pass by the
    // `catch`.
    return await targetOfAnswer(await resolveShare(shared, signal), shared, signal);
  } catch {
    return thoughtOf(text, url);
  }
}
