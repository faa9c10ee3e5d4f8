import { PARTED_NAME, searchable, TURNED_FORMS } from '@/core/searchable';
import type { Post, PostAudience, PostKind } from '@/timeline/post';
import { clock } from '../base/clock';
import { gone, Refusal } from '../base/refusal';
import { type Sql, sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { keepFiles } from '../files/files';
import { visibleTo } from './access';
import { postPhotos, postRecordings, WIDE_AUDIENCES } from './postFiles';
import { kindWords, SOUGHT_KINDS } from './searchText';

/**
 * A chain of posts shares the id of its first post as `chainId`, and that post's audience and recipients. What
 * no query looks at lies in `details`, in the very form in which the app reads it. In timelines a chain stands where its
 * newest post belongs: `continuedAt` of the first one.
 */
export const tables = `
  CREATE TABLE post (
    id TEXT PRIMARY KEY,
    authorId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    kind TEXT NOT NULL,
    audience TEXT NOT NULL,
    body TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    chainId TEXT NOT NULL,
    rezembOf TEXT REFERENCES post ON DELETE CASCADE,
    -- The same where the re-post is a picture of it. Words of its own stay without that, also once the other account is deleted.
    pictureOf TEXT,
    hidden INTEGER NOT NULL DEFAULT 0,
    isBroadcast INTEGER NOT NULL DEFAULT 0,
    timelinePinned INTEGER NOT NULL DEFAULT 0,
    profilePinned INTEGER NOT NULL DEFAULT 0,
    commentsDisabled INTEGER NOT NULL DEFAULT 0,
    -- What held for sharing as it was written; null while its author has not changed that since.
    allowsRezemb INTEGER,
    editedAt TEXT,
    deletedAt TEXT,
    continuedAt TEXT,
    standsAt TEXT AS (coalesce(continuedAt, createdAt)),
    words TEXT NOT NULL,
    details TEXT NOT NULL
  );
  CREATE INDEX postByTime ON post (createdAt, id) WHERE id = chainId AND deletedAt IS NULL;
  CREATE INDEX postByStanding ON post (standsAt, id) WHERE id = chainId AND deletedAt IS NULL;
  CREATE INDEX postByAuthor ON post (authorId, createdAt);
  CREATE INDEX postByChain ON post (chainId, createdAt);
  CREATE INDEX postDeleted ON post (deletedAt) WHERE deletedAt IS NOT NULL;
  CREATE INDEX sleepOf ON post (authorId) WHERE kind IN ('sleep_start', 'sleep_end');
  -- By what it is asked for, or SQLite might read all posts in the order of their times instead.
  CREATE INDEX postPinned ON post (timelinePinned) WHERE timelinePinned = 1;
  CREATE INDEX postPassedOn ON post (rezembOf) WHERE rezembOf IS NOT NULL;
  CREATE INDEX postAtPlace ON post (json_extract(details, '$.location'), createdAt)
    WHERE json_extract(details, '$.locationIsCheckin') = 1;

  CREATE TABLE postRecipient (
    chainId TEXT NOT NULL REFERENCES post ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    PRIMARY KEY (chainId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE reaction (
    postId TEXT NOT NULL REFERENCES post ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    kind TEXT NOT NULL,
    isBlack INTEGER NOT NULL DEFAULT 0,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (postId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE seen (
    postId TEXT NOT NULL REFERENCES post ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    at TEXT NOT NULL,
    captured INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (postId, userId)
  ) WITHOUT ROWID;
  -- After years there is most of these. Without it the end of any account, even an empty one, looks through them all.
  CREATE INDEX seenBy ON seen (userId);

  CREATE TABLE mutedPost (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    chainId TEXT NOT NULL REFERENCES post ON DELETE CASCADE,
    PRIMARY KEY (chainId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE comment (
    id TEXT PRIMARY KEY,
    postId TEXT NOT NULL REFERENCES post ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    body TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    parentCommentId TEXT REFERENCES comment ON DELETE SET NULL,
    replyToCommentId TEXT REFERENCES comment ON DELETE SET NULL,
    deletedAt TEXT,
    editedAt TEXT,
    hidden INTEGER NOT NULL DEFAULT 0,
    photo TEXT,
    details TEXT NOT NULL DEFAULT '{}'
  );
  CREATE INDEX commentByPost ON comment (postId, deletedAt, createdAt);
  CREATE INDEX commentDeleted ON comment (deletedAt) WHERE deletedAt IS NOT NULL;
  CREATE INDEX commentByParent ON comment (parentCommentId) WHERE parentCommentId IS NOT NULL;
  CREATE INDEX commentByAnswered ON comment (replyToCommentId) WHERE replyToCommentId IS NOT NULL;
`;

const SHOWN = [
  'originLabel',
  'spoiler',
  'imageUrl',
  'extraImageUrls',
  'videoUrl',
  'videoDurationMs',
  'voiceNoteUrl',
  'voiceNoteDurationMs',
  'stickerPackId',
  'targetType',
  'targetId',
  'showId',
  'targetTitle',
  'targetArtist',
  'targetAlbum',
  'targetReleaseDate',
  'targetCoverUrl',
  'targetPosterPath',
  'bookStatus',
  'seasonNumber',
  'episodeSeasonNumber',
  'episodeNumber',
  'authorRating',
  'characterName',
  'location',
  'locationIsCheckin',
  'feeling',
  'title',
  'sheepClosed',
  'playSessionActive',
  'playSessionMinutes',
] as const satisfies (keyof Post)[];

/** What a post is about and carries, as whoever may see it gets it. */
export type ShownDetails = Pick<Post, (typeof SHOWN)[number]>;

/** What the server needs of a post, and hands to nobody as it stands. */
export interface KeptDetails {
  /** Found in searches alone: see `keepFindable`. */
  isUnlisted?: boolean;
  taggedUserIds?: string[];
  pollOptions?: string[];
  /** The other person of a new friendship. */
  friendId?: string;
  place?: { lat?: number; lng?: number; presetKey?: string };
  /** A picture of a post that had lost its own: what that had passed on is not in it. */
  showsWordsAlone?: boolean;
}

/** What is stored of a post beside what the table has columns for. */
export interface PostDetails extends ShownDetails, KeptDetails {}

const isShown = new Set<string>(SHOWN);

/** Whatever is not named as shown is kept, by whichever version it was stored. */
export function storedDetails({ details }: Pick<PostRow, 'details'>): {
  shown: ShownDetails;
  kept: KeptDetails;
} {
  const shown: Record<string, unknown> = {};
  const kept: Record<string, unknown> = {};
  const stored: Record<string, unknown> = JSON.parse(details);
  for (const name in stored) (isShown.has(name) ? shown : kept)[name] = stored[name];
  return { shown, kept };
}

export interface NewPost {
  authorId: string;
  kind: PostKind;
  body?: string;
  audience?: PostAudience;
  recipientIds?: string[];
  /** The first post of the chain that this one continues. */
  chainId?: string;
  createdAt?: Date;
  rezembOf?: string;
  pictureOf?: string;
  commentsDisabled?: boolean;
  isBroadcast?: boolean;
  timelinePinned?: boolean;
  details?: PostDetails;
}

/** What the search finds a post by. */
export function wordsOf(kind: PostKind, body: string, details: PostDetails): string {
  const { targetTitle, targetArtist, characterName, location, pollOptions = [] } = details;
  const { targetType, locationIsCheckin } = details;
  const kinds = kindWords(kind, targetType, locationIsCheckin && 'checkin', pollOptions.length > 0 && 'poll');
  const words = [body, ...pollOptions, targetTitle, targetArtist, characterName, location, kinds];
  return searchable(words.filter(Boolean).join(' '));
}

/** Posts from before the search had its present form of them. */
export async function readyWords(store: Store): Promise<void> {
  const lacks = (kind: Sql) => sql`NOT instr(words, coalesce(${SOUGHT_KINDS} ->> ${kind}, ''))`;
  const posts = await store.all<Pick<PostRow, 'id' | 'kind' | 'body' | 'details'>>(
    sql`SELECT id, kind, body, details FROM post WHERE deletedAt IS NULL AND (words GLOB ${`*[${TURNED_FORMS}]*`}
      OR instr(' ' || words, ${` ${PARTED_NAME}`}) OR ${lacks(sql`kind`)} OR ${lacks(sql`(details ->> 'targetType')`)}
      OR ${lacks(sql`iif(details ->> 'locationIsCheckin', 'checkin', NULL)`)}
      OR ${lacks(sql`iif(details ->> 'pollOptions' IS NOT NULL, 'poll', NULL)`)})`,
  );
  await store.batch(
    posts.map(
      ({ id, kind, body, details }) =>
        sql`UPDATE post SET words = ${wordsOf(kind, body, JSON.parse(details))} WHERE id = ${id}`,
    ),
  );
}

/** Moves the chain that a post belongs to, or did, to where its newest post belongs. */
export const moveChain = (postId: string) =>
  sql`UPDATE post SET continuedAt = (SELECT max(createdAt) FROM post AS part
      WHERE part.chainId = post.id AND part.id != post.id AND part.deletedAt IS NULL)
    WHERE id = (SELECT chainId FROM post WHERE id = ${postId})`;

/** The statements that create a post or write it anew, to be run together with whatever belongs to it. */
export function postStatements(post: NewPost, id = newId()): Sql[] {
  const { details = {}, body = '', chainId = id } = post;
  return [
    sql`INSERT INTO post (id, authorId, kind, audience, body, createdAt, chainId, rezembOf, pictureOf, isBroadcast,
        timelinePinned, commentsDisabled, words, details)
      VALUES (${id}, ${post.authorId}, ${post.kind}, ${post.audience ?? 'friends'}, ${body},
        ${post.createdAt ?? clock.date()}, ${chainId}, ${post.rezembOf}, ${post.pictureOf},
        ${post.isBroadcast ?? false}, ${post.timelinePinned ?? false}, ${post.commentsDisabled ?? false},
        ${wordsOf(post.kind, body, details)}, ${JSON.stringify(details)})
      ON CONFLICT (id) DO UPDATE SET kind = excluded.kind, audience = excluded.audience, body = excluded.body,
        commentsDisabled = excluded.commentsDisabled, pictureOf = excluded.pictureOf, words = excluded.words,
        details = excluded.details`,
    ...(post.recipientIds ?? []).map(
      (userId) => sql`INSERT OR IGNORE INTO postRecipient (chainId, userId) VALUES (${chainId}, ${userId})`,
    ),
    ...(chainId === id ? [] : [moveChain(id)]),
  ];
}

/** Before an author lets friends share their posts: that is for new ones, not for those written while they did not. */
export const keepSharing = (authorId: string) =>
  sql`UPDATE post SET allowsRezemb = (SELECT allowsRezemb FROM user WHERE id = ${authorId})
    WHERE authorId = ${authorId} AND allowsRezemb IS NULL`;

/** Gives a post the files that its details name, which must be its author's own. */
async function keepPostFiles(store: Store, post: { id: string; ownerId: string }, details: PostDetails) {
  await keepFiles(store, postPhotos, post, [details.imageUrl, ...(details.extraImageUrls ?? [])]);
  await keepFiles(store, postRecordings, post, [details.videoUrl, details.voiceNoteUrl]);
}

export function addPost(store: Store, post: NewPost, id = newId()): Promise<string> {
  const { authorId, kind, details = {} } = post;
  return store.transaction(async () => {
    if (await store.get(sql`SELECT 1 FROM user WHERE id = ${authorId} AND birthDate IS NULL`)) {
      throw new Refusal(422, 'Please enter your date of birth before you post.');
    }
    await store.batch(postStatements(post, id));
    // A sticker's picture is its pack's.
    await keepPostFiles(store, { id, ownerId: authorId }, kind === 'sticker' ? {} : details);
    return id;
  });
}

/** Brings a post up to what its author sent last. Answers whether it was still there. */
export async function rewritePost(store: Store, id: string, post: NewPost): Promise<boolean> {
  const held = await store.get<{ chainId: string; polled: string | null }>(
    sql`SELECT chainId, json_extract(details, '$.pollOptions') AS polled FROM post
      WHERE id = ${id} AND authorId = ${post.authorId} AND deletedAt IS NULL`,
  );
  if (!held) return false;
  const { chainId } = held;
  const leadsChain = chainId === id;
  if (leadsChain) await store.run(sql`DELETE FROM postRecipient WHERE chainId = ${id}`);
  await addPost(store, { ...post, chainId, ...(!leadsChain && { recipientIds: [] }) }, id);
  if (leadsChain) {
    await store.run(sql`UPDATE post SET audience = (SELECT audience FROM post WHERE id = ${id})
      WHERE chainId = ${id}`);
  }
  // A vote for the second answer is none for what stands there now.
  await store.run(sql`DELETE FROM pollAnswer WHERE postId = ${id}
    AND ${held.polled} IS NOT (SELECT json_extract(details, '$.pollOptions') FROM post WHERE id = ${id})`);
  return true;
}

export interface PostRow {
  id: string;
  authorId: string;
  kind: PostKind;
  audience: PostAudience;
  body: string;
  createdAt: string;
  chainId: string;
  rezembOf: string | null;
  hidden: number;
  isBroadcast: number;
  timelinePinned: number;
  profilePinned: number;
  commentsDisabled: number;
  allowsRezemb: number | null;
  editedAt: string | null;
  details: string;
}

export const POST_COLUMNS = sql`post.id, post.authorId, post.kind, post.audience, post.body, post.createdAt,
  post.chainId, post.rezembOf, post.hidden, post.isBroadcast, post.timelinePinned, post.profilePinned,
  post.commentsDisabled, post.allowsRezemb, post.editedAt, post.details`;

export const postIsGone = () => gone('This post was deleted, or is not open to you.');

/** A post that this person may see. Whoever may not is told the same as for a post that never was. */
export async function visiblePost(store: Store, viewer: Viewer, id: string): Promise<PostRow> {
  const row = await store.get<PostRow>(
    sql`SELECT ${POST_COLUMNS} FROM post WHERE post.id = ${id} AND ${visibleTo(viewer)}`,
  );
  if (!row) throw postIsGone();
  return row;
}

/** Photos for a narrow circle go through the server, which looks at the reader each time. */
export const isProtected = ({ audience, kind }: Pick<PostRow, 'audience' | 'kind'>) =>
  kind !== 'sticker' && !WIDE_AUDIENCES.includes(audience);
