import type { Post, PostAudience, PostKind } from '@/timeline/post';
import type { Viewer } from '../house';
import { notFound } from '../refusal';
import { newId, type Sql, type Store, sql } from '../store';
import { visibleTo } from './access';
import { kindWords, searchable } from './searchText';

/**
 * A chain of posts shares the id of its first post as `chainId`, and that post's audience and recipients. What
 * no query looks at lies in `details`, in the very form in which the app reads it.
 */
export const tables = `
  CREATE TABLE IF NOT EXISTS post (
    id TEXT PRIMARY KEY,
    authorId TEXT NOT NULL,
    kind TEXT NOT NULL,
    audience TEXT NOT NULL,
    body TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    chainId TEXT NOT NULL,
    rezembOf TEXT,
    hidden INTEGER NOT NULL DEFAULT 0,
    isBroadcast INTEGER NOT NULL DEFAULT 0,
    timelinePinned INTEGER NOT NULL DEFAULT 0,
    profilePinned INTEGER NOT NULL DEFAULT 0,
    commentsDisabled INTEGER NOT NULL DEFAULT 0,
    editedAt TEXT,
    deletedAt TEXT,
    idempotencyKey TEXT,
    words TEXT NOT NULL,
    details TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS postByTime ON post (createdAt, id) WHERE id = chainId AND deletedAt IS NULL;
  CREATE INDEX IF NOT EXISTS postByAuthor ON post (authorId, createdAt);
  CREATE INDEX IF NOT EXISTS postByChain ON post (chainId, createdAt);
  CREATE INDEX IF NOT EXISTS postPinned ON post (createdAt) WHERE timelinePinned = 1;
  CREATE UNIQUE INDEX IF NOT EXISTS postOnce ON post (authorId, idempotencyKey);

  CREATE TABLE IF NOT EXISTS postRecipient (
    chainId TEXT NOT NULL,
    userId TEXT NOT NULL,
    PRIMARY KEY (chainId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE IF NOT EXISTS reaction (
    postId TEXT NOT NULL,
    userId TEXT NOT NULL,
    kind TEXT NOT NULL,
    isBlack INTEGER NOT NULL DEFAULT 0,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (postId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE IF NOT EXISTS seen (
    postId TEXT NOT NULL,
    userId TEXT NOT NULL,
    at TEXT NOT NULL,
    captured INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (postId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE IF NOT EXISTS comment (
    id TEXT PRIMARY KEY,
    postId TEXT NOT NULL,
    userId TEXT NOT NULL,
    body TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    parentCommentId TEXT,
    replyToCommentId TEXT,
    deletedAt TEXT,
    details TEXT NOT NULL DEFAULT '{}'
  );
  CREATE INDEX IF NOT EXISTS commentByPost ON comment (postId, createdAt) WHERE deletedAt IS NULL;
`;

/** What a post is about and carries, beside what the table has columns for. */
export interface PostDetails
  extends Pick<
    Post,
    | 'originLabel'
    | 'spoiler'
    | 'imageUrl'
    | 'extraImageUrls'
    | 'videoUrl'
    | 'videoDurationMs'
    | 'voiceNoteUrl'
    | 'voiceNoteDurationMs'
    | 'stickerPackId'
    | 'targetType'
    | 'targetId'
    | 'showId'
    | 'targetTitle'
    | 'targetArtist'
    | 'targetAlbum'
    | 'targetReleaseDate'
    | 'targetCoverUrl'
    | 'targetPosterPath'
    | 'bookStatus'
    | 'seasonNumber'
    | 'episodeSeasonNumber'
    | 'episodeNumber'
    | 'authorRating'
    | 'characterName'
    | 'location'
    | 'locationIsCheckin'
    | 'feeling'
    | 'title'
    | 'sheepClosed'
    | 'rezemb'
    | 'playSessionActive'
    | 'playSessionMinutes'
  > {
  taggedUserIds?: string[];
  pollOptions?: string[];
  /** The other person of a new friendship. */
  friendId?: string;
  place?: { lat?: number; lng?: number; presetKey?: string };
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
  idempotencyKey?: string;
  rezembOf?: string;
  commentsDisabled?: boolean;
  isBroadcast?: boolean;
  timelinePinned?: boolean;
  details?: PostDetails;
}

/** The statements that create a post, to be run together with whatever belongs to it. */
export function postStatements(post: NewPost, id = newId()): Sql[] {
  const { details = {}, body = '', chainId = id } = post;
  const words = [
    body,
    details.targetTitle,
    details.targetArtist,
    details.characterName,
    details.location,
    kindWords(post.kind, details.targetType),
  ];
  return [
    sql`INSERT INTO post (id, authorId, kind, audience, body, createdAt, chainId, rezembOf, isBroadcast,
        timelinePinned, commentsDisabled, idempotencyKey, words, details)
      VALUES (${id}, ${post.authorId}, ${post.kind}, ${post.audience ?? 'friends'}, ${body},
        ${post.createdAt ?? new Date()}, ${chainId}, ${post.rezembOf}, ${post.isBroadcast ?? false},
        ${post.timelinePinned ?? false}, ${post.commentsDisabled ?? false}, ${post.idempotencyKey},
        ${searchable(words.filter(Boolean).join(' '))}, ${JSON.stringify(details)})`,
    ...(post.recipientIds ?? []).map(
      (userId) => sql`INSERT OR IGNORE INTO postRecipient (chainId, userId) VALUES (${chainId}, ${userId})`,
    ),
  ];
}

/**
 * Makes a post that its author makes once. Whoever asks again under the same key, even at the same moment, gets
 * the same post, whatever came of it since.
 */
export async function createOnce(
  store: Store,
  authorId: string,
  key: string,
  create: (postId: string) => Sql[] | Promise<Sql[]>,
): Promise<string> {
  const withKey = () =>
    store.get<{ id: string }>(
      sql`SELECT id FROM post WHERE authorId = ${authorId} AND idempotencyKey = ${key}`,
    );
  const held = await withKey();
  if (held) return held.id;
  const postId = newId();
  const statements = await create(postId);
  try {
    await store.batch(statements);
  } catch (error) {
    const twin = await withKey();
    if (twin) return twin.id;
    throw error;
  }
  return postId;
}

export async function addPost(store: Store, post: NewPost): Promise<string> {
  const { authorId, idempotencyKey } = post;
  if (idempotencyKey) return createOnce(store, authorId, idempotencyKey, (id) => postStatements(post, id));
  const id = newId();
  await store.batch(postStatements(post, id));
  return id;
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
  editedAt: string | null;
  details: string;
}

export const POST_COLUMNS = sql`post.id, post.authorId, post.kind, post.audience, post.body, post.createdAt,
  post.chainId, post.rezembOf, post.hidden, post.isBroadcast, post.timelinePinned, post.profilePinned,
  post.commentsDisabled, post.editedAt, post.details`;

/** A post that this person may see. Whoever may not is told the same as for a post that never was. */
export async function visiblePost(store: Store, viewer: Viewer, id: string): Promise<PostRow> {
  const row = await store.get<PostRow>(
    sql`SELECT ${POST_COLUMNS} FROM post WHERE post.id = ${id} AND ${visibleTo(viewer)}`,
  );
  if (!row) throw notFound('This post is no longer available.');
  return row;
}

/** Photos for a narrow circle go through the server, which looks at the reader each time. */
export const isProtected = ({ audience, kind }: Pick<PostRow, 'audience' | 'kind'>) =>
  kind !== 'sticker' && !['everyone', 'friends', 'men_only_public', 'girls_only_public'].includes(audience);
