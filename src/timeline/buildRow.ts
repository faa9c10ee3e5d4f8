/*
 * Turns a post as received into the flat row that the timeline draws. `buildRow` gathers the work
 * of small helpers that choose the shape, ring, title, pictures and comments, and settles most
 * missing values into undefined, zero, false or an empty list, so that views need fewer checks.
 * Time enters only as the `now` argument: the numeric `createdAt` is kept beside each finished age
 * label, so a label can be made again later with `ageOf` or `commentMeta`.
 */
import { dotted } from '@/core/dotted';
import { mediaUrl, posterUrl } from '@/core/mediaUrls';
import { ageLabel } from '@/core/time/age';
import { english } from '@/design/sentence';
import { pixelRatio } from '@/platform/views/pixelRatio';
import { isRightToLeft } from './direction';
import {
  ACCOUNT_ACTIVITY_KINDS,
  type AuthorRing,
  type FeedRow,
  type RowComment,
  type RowShape,
} from './feedRow';
import type { Comment, Post, PostKind } from './post';

const SYSTEM_KINDS: ReadonlySet<PostKind> = new Set([
  'joined',
  'avatar_changed',
  'cover_changed',
  'birthday',
  'ramadan_fajr',
  'ramadan_maghrib',
  'travel_arrival',
]);

type Missing = null | undefined;

/** The text as sent, unless nothing can be seen in it. */
const written = (text: string | Missing): string | undefined => (text?.trim() ? text : undefined);

function timeOf(iso: string | Missing): number | null {
  // `Date.parse` gives NaN for a string it cannot read, so missing and unreadable dates both end
  // as null and later as an empty age.
  const time = iso ? Date.parse(iso) : Number.NaN;
  return Number.isNaN(time) ? null : time;
}

function shapeOf(post: Post): RowShape {
  const { kind, targetType, imageUrl } = post;
  // The order of these checks matters. Sleep, account activity and system kinds are settled before
  // pictures are looked at, so a changed avatar with an image does not become a photo row.
  if (kind === 'sleep_start' || kind === 'sleep_end') return 'sleep';
  if (ACCOUNT_ACTIVITY_KINDS.has(kind)) return 'moment';
  if (SYSTEM_KINDS.has(kind)) return 'system';
  // The picture of a spoiler about a title must not show in a photo row.
  if (kind !== 'sticker' && imageUrl && !(post.spoiler && targetType)) return 'photo';
  // A spoiler with a picture and a title comes this far and, if it is a plain post, ends as
  // 'moment' below through its `targetType`. A sticker with a picture ends here as 'thought'.
  if (kind !== 'post') return 'thought';
  // The flag alone is not enough: without a location the post does not count as a check-in for its
  // shape.
  const isCheckin = post.locationIsCheckin === true && post.location;
  return targetType || imageUrl || isCheckin ? 'moment' : 'thought';
}

function ringOf(post: Post): AuthorRing | undefined {
  // Roles come before donations: an investor with a gold tier gets the investor ring, and
  // management or IT outranks both.
  if (post.verifiedManagement || post.verifiedIT) return 'team';
  if (post.verifiedInvestor) return 'investor';
  const tier = post.donorTier;
  // Comparing with the three names narrows the type and keeps an unknown tier from reaching the
  // ring colours.
  return tier === 'silver' || tier === 'gold' || tier === 'partner' ? tier : undefined;
}

function titleOf(post: Post): FeedRow['title'] {
  if (post.targetType === 'movie') {
    // A movie without an id has no title to open, and a `showId` on the same post is not tried.
    return post.targetId ? { kind: 'movie', id: post.targetId } : undefined;
  }
  // `showId` comes first, which is how an episode leads to its show. `targetId` serves only when
  // the target is the show itself, and `||` treats an empty id as missing.
  const id = post.showId || (post.targetType === 'show' ? post.targetId : undefined);
  return id ? { kind: 'show', id } : undefined;
}

function targetSubtitleOf(post: Post): string | undefined {
  if (post.targetType === 'track') {
    // The first four characters of the date stand for the year, so '2019-05-01' adds '2019' after
    // artist and album.
    return dotted(post.targetArtist, post.targetAlbum, post.targetReleaseDate?.slice(0, 4));
  }
  return post.targetType === 'book' ? (post.targetArtist ?? undefined) : undefined;
}

/** The addresses of a post's pictures. */
export function photosOf(post: Post): string[] {
  const photos: string[] = [];
  // The main picture is put before the extra ones. Paths that give no address are dropped, so a
  // position in the result need not match one in the post.
  for (const path of [post.imageUrl, ...(post.extraImageUrls ?? [])]) {
    const url = mediaUrl(path);
    if (url) photos.push(url);
  }
  return photos;
}

export function videoOf(post: Post): FeedRow['video'] {
  const uri = mediaUrl(post.videoUrl);
  // Without an address there is no video, even if a duration is known.
  return uri ? { uri, durationMs: post.videoDurationMs ?? undefined } : undefined;
}

export const ageOf = (created: number | null, now: number): string =>
  created === null ? '' : ageLabel(created, now);

export const commentMeta = ({ createdAt, place }: Pick<RowComment, 'createdAt' | 'place'>, now: number) =>
  dotted(ageOf(createdAt, now), place);

function rowComment(comment: Comment, now: number): RowComment {
  const createdAt = timeOf(comment.createdAt);
  const { parentCommentId, replyToCommentId } = comment;
  // A comment with parent 'a' that answers 'a' is indented by 1; one with parent 'a' that answers
  // 'b' is indented by 2. Without a parent the indent is 0, whatever it claims to answer.
  const answersReply = parentCommentId && replyToCommentId && replyToCommentId !== parentCommentId;
  const indent = answersReply ? 2 : parentCommentId ? 1 : 0;
  const place = written(comment.location) ? english('from {place}', { place: comment.location ?? '' }) : '';
  // `profileTappable` withholds the handle only when it is exactly false. For `art` a sticker's
  // own address wins over one built from its name, and `replyToName` is filled at indent 2 alone,
  // where the parent no longer tells who is being answered.
  return {
    author: comment.name,
    authorHandle: comment.profileTappable === false ? undefined : (comment.username ?? undefined),
    isTeamReply: comment.isTeamReply === true,
    body: comment.body,
    avatar: mediaUrl(comment.avatarUrl),
    createdAt,
    place,
    meta: commentMeta({ createdAt, place }, now),
    rightToLeft: isRightToLeft(comment.body),
    art:
      mediaUrl(comment.stickerUrl) ??
      (comment.sticker ? mediaUrl(`/stickers/${comment.sticker}.webp`) : undefined),
    isReply: Boolean(parentCommentId),
    indent,
    replyToName: indent === 2 ? written(comment.replyToName) : undefined,
    photo: comment.photoUrl ?? undefined,
  };
}

/** The newest comments, without replies whose comment is not among them. */
function commentsOf(post: Post, now: number): RowComment[] {
  // The cut takes the end of the list, so it gives the newest three as long as the list runs from
  // old to new. `latestComment` is used when that list is missing or empty.
  const recent = post.recentComments?.length
    ? post.recentComments.slice(-3)
    : post.latestComment
      ? [post.latestComment]
      : [];
  // The parent must itself be a top-level comment among those kept.
  const shown = (parent: string) => recent.some((each) => !each.parentCommentId && each.id === parent);
  // Filtering follows the cut, so fewer than three may remain: from A, a reply to A and a reply to
  // X, the last is dropped. A lone latest comment that is a reply leaves an empty list, though the
  // row still has it as `latestComment`.
  return recent
    .filter((each) => !each.parentCommentId || shown(each.parentCommentId))
    .map((each) => rowComment(each, now));
}

/**
 * Used for posters, which are the fallback when the target has no cover address.
 */
const ARTWORK_SIZE = 64;

/** The row of a post, with its ages as of `now`. */
export function buildRow(post: Post, now: number): FeedRow {
  const { kind, targetType } = post;
  const createdAt = timeOf(post.createdAt);
  const release = post.targetReleaseDate ?? '';
  const isVoice = kind === 'voice_note';
  // An episode takes its season from `episodeSeasonNumber`; other targets use `seasonNumber` and
  // get no episode number.
  const isEpisode = targetType === 'episode';
  // Some fields are worked out on the spot. Three sheep and two hearts give a `reactionCount` of 5
  // and a `flockCount` of 3. A voice note of 1500 ms rounds to 2 seconds, and other kinds get no
  // voice fields. A release date shorter than four characters gives no year instead of a broken
  // one.
  return {
    id: post.id,
    shape: shapeOf(post),
    kind,
    friendName: written(post.friendDisplayName) ?? written(post.friendName),
    friendHandle: written(post.friendUsername),
    authorName: written(post.displayName) ?? post.name ?? '',
    authorHandle: post.username ?? undefined,
    authorId: post.authorId ?? undefined,
    avatar: mediaUrl(post.avatarUrl ?? post.image),
    body: post.body,
    bodyRightToLeft: isRightToLeft(post.body),
    createdAt,
    age: ageOf(createdAt, now),
    originLabel: written(post.originLabel),
    seenCount: post.seenCount ?? 0,
    commentsDisabled: post.commentsDisabled === true,
    chainCount: post.chainCount ?? 0,
    hidden: post.hidden === true,
    pinned: post.profilePinned === true,
    audienceCount: post.audienceCount ?? 0,
    publicSeenCount: post.publicSeenCount ?? null,
    photos: photosOf(post),
    video: videoOf(post),
    artwork: mediaUrl(post.targetCoverUrl) ?? posterUrl(post.targetPosterPath, ARTWORK_SIZE, pixelRatio()),
    targetType: targetType ?? undefined,
    targetTitle: post.targetTitle ?? undefined,
    bookStatus: post.bookStatus ?? undefined,
    targetSubtitle: targetSubtitleOf(post),
    releaseYear: release.length >= 4 ? release.slice(0, 4) : undefined,
    season: (isEpisode ? post.episodeSeasonNumber : post.seasonNumber) ?? undefined,
    episode: (isEpisode ? post.episodeNumber : undefined) ?? undefined,
    rating: post.authorRating ?? undefined,
    location: post.location ?? undefined,
    voice: isVoice ? mediaUrl(post.voiceNoteUrl) : undefined,
    voiceSeconds:
      isVoice && post.voiceNoteDurationMs != null ? Math.round(post.voiceNoteDurationMs / 1000) : undefined,
    isCheckin: post.locationIsCheckin === true,
    isSpoiler: post.spoiler ?? undefined,
    audience: post.audience ?? undefined,
    reactionCount: post.reactions.reduce((sum, each) => sum + each.count, 0),
    flockCount: post.reactions.find(({ emoji }) => emoji === 'sheep')?.count ?? 0,
    viewerReaction: post.viewerReaction ?? undefined,
    sheepClosed: post.sheepClosed === true,
    mourned: post.authorMourned === true,
    isNap: post.title === 'nap',
    isNapOverrun: post.title === 'nap_overrun',
    sheepBlack: post.sheepBlack ?? [],
    viewerSheepBlack: post.viewerSheepBlack === true,
    chickens: post.flock === 'chickens',
    timelinePinned: post.timelinePinned === true,
    isBroadcast: post.isBroadcast === true,
    rezemb: post.rezemb ?? null,
    rezembOf: post.rezembOf ?? null,
    isRezemb: Boolean(post.rezembOf) || (kind === 'photo' && post.title === 'rezemb'),
    isLocation: post.locationIsCheckin === true || kind === 'travel_arrival',
    authorAllowsRezemb: post.authorAllowsRezemb === true,
    bubble: post.authorBubble,
    title: titleOf(post),
    playSessionActive: post.playSessionActive === true,
    playSessionMinutes: post.playSessionMinutes ?? undefined,
    commentCount: post.commentCount ?? 0,
    latestComment: post.latestComment ? rowComment(post.latestComment, now) : undefined,
    comments: commentsOf(post, now),
    reactors: (post.topReactors ?? []).map((each) => ({
      name: each.name,
      avatar: mediaUrl(each.avatarUrl),
      reaction: each.emoji,
      handle: each.username ?? undefined,
      isOwn: each.isOwn,
    })),
    tagged: (post.taggedFriends ?? []).map((each) => ({
      id: each.id,
      name: each.name,
      handle: each.username ?? undefined,
      avatar: mediaUrl(each.avatarUrl),
    })),
    feeling: post.feeling ?? undefined,
    weather: kind === 'travel_arrival' ? written(post.title) : undefined,
    ring: ringOf(post),
  };
}
