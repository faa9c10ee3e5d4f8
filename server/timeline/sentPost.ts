/*
 * Checks what the app sends as a post or a thread, and works out what is stored beside the words
 * of a post. `sentPost` parses the request first: it trims, rounds and fills in defaults.
 * `detailsOf` then takes that output, fetches titles and stickers by their ids, and refuses with a
 * 422 what is well formed but cannot stand as a post. `featuresUsedBy` reads the same output and
 * names the features that the post makes use of.
 */
import { z } from 'zod';
import type { SentPost, SentThread } from '@/composer/draft/postRequest';
import { english } from '@/design/sentence';
import { ALL_AUDIENCES, REACTION_FACES } from '@/timeline/post';
import { Refusal } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { ownArtwork } from '../outside/artwork';
import { TRACKS } from '../outside/songs';
import { stickerCalled, stickerPath } from '../stickers/packs';
import type { PostDetails } from './posts';
import { findTarget } from './targets';

/**
 * `photo` is for the caption of a photo or video and is checked in `detailsOf`, since the schema
 * allows the wider `text` for every kind. `photos` counts the first picture too, so
 * `extraImageUrls` takes 9.
 */
export const LIMITS = { text: 1000, photo: 500, photos: 10, videoMs: 60_000, voiceNoteMs: 60_000 };

const id = z.string().min(1).max(160);
export const tooLong = (most: number) => english('This text can have up to {most} characters.', { most });
/**
 * Trimming comes before the count, so blanks at the ends use up nothing, and a `.min(1)` added
 * behind it refuses a text of blanks alone.
 */
export const text = (most: number) => z.string().trim().max(most, tooLong(most));
const upload = z.string().max(200, 'This file did not reach us. Please add it again.');
/**
 * Later code sees what `ownArtwork` made of the address: the tests expect a full address of this
 * server to become its path, and a foreign one to be dropped.
 */
const picture = z.string().max(1000).transform(ownArtwork);
/** Browsers measure recordings in fractions of a millisecond. */
const duration = (limit: number, message: string) =>
  z
    .number()
    .min(0)
    .max(limit + 1000, message)
    .transform(Math.round);
/** A number that the app sends and nothing reads yet: no post is refused over it. */
const unread = z.number().optional().catch(undefined);

/**
 * Shared by a post and a thread. With the defaults the lists and the switch are there in the
 * output even if the app left them out.
 */
const common = z.object({
  idempotencyKey: z.string().min(1).max(160),
  audience: z.enum(ALL_AUDIENCES),
  feeling: z.enum(REACTION_FACES).optional(),
  taggedUserIds: z.array(id).max(20, 'You can tag up to 20 friends.').default([]),
  recipientIds: z.array(id).max(200).default([]),
  commentsDisabled: z.boolean().default(false),
});

/** What the app may send as one post. */
export const sentPost = schemaOf<SentPost>()(
  common.extend({
    kind: z.enum(['post', 'photo', 'video', 'sticker', 'voice_note', 'character_quote']),
    body: text(LIMITS.text).default(''),
    title: z.literal('rezemb').optional(),
    pictureOf: id.optional(),
    continuesPostId: id.optional(),
    spoiler: z.boolean().default(false),
    voiceNote: z
      .object({
        url: upload,
        durationMs: duration(LIMITS.voiceNoteMs, 'Voice notes can be up to 60 seconds long.'),
      })
      .optional(),
    sticker: z.object({ kind: z.string(), id }).optional(),
    imageUrl: upload.optional(),
    extraImageUrls: z
      .array(upload)
      .max(LIMITS.photos - 1, 'A post holds up to 10 photos.')
      .default([]),
    video: z
      .object({
        url: upload,
        durationMs: duration(LIMITS.videoMs, 'Videos can be up to 60 seconds long.'),
        width: unread,
        height: unread,
      })
      .optional(),
    targetType: z.enum(['movie', 'show', 'game', 'track', 'book']).optional(),
    // A title that came by its link is named by a number.
    targetId: z.union([id, z.number().int().transform(String)]).optional(),
    trackId: id.optional(),
    track: z
      .object({ title: text(300), artist: text(300).optional(), artworkUrl: picture.optional() })
      .optional(),
    bookId: id.optional(),
    bookStatus: z.enum(['reading', 'finished', 'abandoned']).optional(),
    book: z
      .object({
        title: text(300),
        authors: text(300).optional(),
        coverUrl: picture.optional(),
        year: z.number().int().optional(),
        pages: unread,
      })
      .optional(),
    seasonNumber: z.number().int().min(0).max(200).optional(),
    checkin: z
      .object({
        place: text(200).min(1, 'Name the place first.'),
        lat: z.number().optional(),
        lng: z.number().optional(),
        presetKey: z
          .string()
          .pipe(z.enum(['home', 'work', 'gym']))
          .optional(),
      })
      .optional(),
    characterName: text(120).optional(),
    pollOptions: z.array(text(80).min(1, 'Every answer of a poll needs a text.')).min(2).max(4).optional(),
  }),
);
/**
 * The output type, after the transforms: a `targetId` sent as the number 101 is the text '101'
 * here.
 */
type ReadPost = z.output<typeof sentPost>;

/**
 * Two to ten parts, none blank. Audience, tags and recipients stand once beside the entries and
 * not with a single part.
 */
export const sentThread = schemaOf<SentThread>()(
  common.extend({ entries: z.array(text(LIMITS.text).min(1)).min(2).max(10) }),
);

/** What a post is about, as its card shows it. Films, shows and games are looked up; songs and books come along. */
function targetDetails(post: ReadPost): PostDetails {
  // A track or a book that comes without its own object falls through both cases to `findTarget`,
  // which knows neither type, and ends in the 422.
  const { targetType, targetId, track, book } = post;
  if (targetType === 'track' && track) {
    // The list adds album and year. A song that is not in it can be posted all the same, without
    // these two.
    const known = TRACKS.find(({ id }) => id === post.trackId);
    return {
      targetType,
      targetId: post.trackId ?? targetId,
      targetTitle: track.title,
      targetArtist: track.artist,
      targetCoverUrl: track.artworkUrl,
      targetAlbum: known?.album,
      targetReleaseDate: known?.year,
    };
  }
  if (targetType === 'book' && book) {
    // The year is compared with undefined, so that a year 0 would still be kept, as '0'.
    return {
      targetType,
      targetId: post.bookId,
      targetTitle: book.title,
      targetArtist: book.authors,
      targetCoverUrl: book.coverUrl,
      targetReleaseDate: book.year === undefined ? undefined : String(book.year),
      bookStatus: post.bookStatus ?? 'reading',
    };
  }
  if (!targetType) return {};
  const known = findTarget(targetType, targetId);
  if (!known) throw new Refusal(422, 'We could not find this title. Please choose it again.');
  // Title, year and poster come from the entry that was found, not from the request. Spreading
  // `false` adds nothing, so a film gets neither extra. A quote from a game gets
  // `playSessionActive: false`, as nobody starts playing with it.
  return {
    targetType,
    targetId,
    targetTitle: known.title,
    targetReleaseDate: known.year,
    targetPosterPath: known.posterPath,
    ...(targetType === 'show' && { showId: known.id, seasonNumber: post.seasonNumber }),
    ...(targetType === 'game' && { playSessionActive: post.kind === 'post' }),
  };
}

function stickerDetails({ sticker }: ReadPost): PostDetails {
  if (!sticker) return {};
  const known = stickerCalled(sticker.id);
  if (!known) throw new Refusal(422, 'This sticker is no longer available.');
  return { imageUrl: stickerPath(known.id), stickerPackId: known.packId };
}

/**
 * Left out for stickers, so that a file sent along with one is not stored.
 */
const filesOf = ({ imageUrl, extraImageUrls, video, voiceNote }: ReadPost): PostDetails => ({
  imageUrl,
  extraImageUrls,
  videoUrl: video?.url,
  videoDurationMs: video?.durationMs,
  voiceNoteUrl: voiceNote?.url,
  voiceNoteDurationMs: voiceNote?.durationMs,
});

/** What is stored of a post beside its words. A post without content is refused. */
export function detailsOf(post: ReadPost): PostDetails {
  const { checkin } = post;
  // What is spread later wins: the picture of a sticker replaces an uploaded `imageUrl`. The
  // check-in comes as a whole under `place`, and its name as `location` too.
  const details: PostDetails = {
    title: post.title,
    feeling: post.feeling,
    spoiler: post.spoiler,
    ...(post.kind !== 'sticker' && filesOf(post)),
    characterName: post.characterName,
    pollOptions: post.pollOptions,
    ...(checkin && { location: checkin.place, locationIsCheckin: true, place: checkin }),
    ...targetDetails(post),
    ...stickerDetails(post),
  };
  // What each kind cannot do without; an empty text counts as missing. A body of ' ' was trimmed
  // to '', so a plain post with nothing else is refused, even with a poll. A video needs its still
  // picture as well as its clip.
  const content: Record<ReadPost['kind'], unknown> = {
    post: post.body || details.targetType || details.location || details.imageUrl,
    photo: details.imageUrl,
    video: details.videoUrl && details.imageUrl,
    sticker: post.sticker,
    voice_note: details.voiceNoteUrl,
    character_quote: post.body && details.characterName,
  };
  if (!content[post.kind]) throw new Refusal(422, 'There is nothing in this post yet.');
  // 501 characters under a photo pass the schema and are refused here, while with a check-in the
  // same words may run to 1000.
  const isCaption = (post.kind === 'photo' || post.kind === 'video') && !checkin;
  if (isCaption && post.body.length > LIMITS.photo) throw new Refusal(422, tooLong(LIMITS.photo));
  return details;
}

export function featuresUsedBy({ kind, targetType, checkin, ...post }: ReadPost): string[] {
  // The values are of mixed types and count by being truthy. A photo about a film yields
  // `photo_posts` alone, as watching asks for the kind 'post'; a photo with a check-in yields
  // `place_checkin` instead.
  const used = {
    photo_posts: (kind === 'photo' || kind === 'video') && !checkin,
    voice_notes: post.voiceNote,
    listening_to: targetType === 'track',
    watching_something: kind === 'post' && (targetType === 'movie' || targetType === 'show'),
    reading_posts: targetType === 'book',
    place_checkin: checkin,
    post_chains: post.continuesPostId,
    polls: post.pollOptions,
  };
  return Object.entries(used).flatMap(([name, isUsed]) => (isUsed ? [name] : []));
}
