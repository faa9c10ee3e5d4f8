import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { searchable } from '@/core/searchable';
import type { FeedPage } from '@/timeline/post';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { isBehind, pageOf } from '../base/paging';
import { read } from '../base/refusal';
import { anyOf, type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { hiddenFrom } from '../people/blocks';
import { isOn } from '../profiles/settings';
import { isUnseenBy } from '../profiles/unseen';
import { featuresOf } from '../settings/settings';
import { visibleTo } from './access';
import { IS_LISTED } from './joining';
import { POST_COLUMNS, type PostRow } from './posts';
import { isPartShown, toPosts } from './postView';
import { SLEEP_WORDS, soughtWords, withoutArticle } from './searchText';

const PAGE = 30;
const MOST_ON_TOP = 5;
const LONGEST_SEARCH = 200;

const query = z.object({
  tab: z.enum(['friends', 'circle', 'primes']).catch('friends'),
  limit: z.coerce
    .number()
    .int()
    .min(MOST_ON_TOP + 1)
    .max(PAGE)
    .catch(PAGE),
  // What is too long still searches: all posts would seem to be what it has found.
  q: z
    .string()
    .catch('')
    .transform((text) => text.slice(0, LONGEST_SEARCH)),
  type: z.enum(['', 'girls_only']).catch(''),
  cursor: z.string().max(80).optional(),
});
type Query = z.output<typeof query>;

/** What a request asks of the timeline. */
export async function questionOf(store: Store, { viewer, query: sent }: FastifyRequest): Promise<Query> {
  const asked = read(query, sent);
  if (asked.type === 'girls_only' && !(await featuresOf(store, viewer)).girls_only_search) asked.type = '';
  return asked;
}

/** Whose posts a tab collects, out of all that the viewer may see. */
function inTab(tab: Query['tab'], { id }: Viewer): Sql {
  if (tab === 'primes') return sql`post.audience = 'primes'`;
  // The circle: people whom the viewer starred, and whatever was written for a circle that holds the viewer.
  if (tab === 'circle') {
    return sql`(post.audience = 'inner_circle' OR EXISTS
      (SELECT 1 FROM friendship WHERE userId = ${id} AND friendId = post.authorId AND innerCircle = 1))`;
  }
  return sql`(post.authorId = ${id} OR post.isBroadcast = 1
    OR EXISTS (SELECT 1 FROM friendship WHERE userId = ${id} AND friendId = post.authorId)
    OR post.authorId IN (SELECT followedId FROM follow JOIN user ON user.id = followedId
      WHERE userId = ${id} AND isPrivate = 0))`;
}

/** So short a text finds only those whose whole name it is. */
const SHORTEST_BEGINNING = 3;

const nameIn = (text: string) => searchable(text).trim().replace(/^@/, '');

/**
 * People are found by their "joined" post, by friends and strangers alike: under a name of which a word begins like
 * `text`, such as the family's, with its Arabic article or without.
 */
function joinedAs(text: string): Sql {
  const name = nameIn(text);
  if (!name) return sql`0`;
  const isCalled = (column: Sql) =>
    [...name].length < SHORTEST_BEGINNING
      ? sql`${column} = ${name}`
      : sql`(instr(' ' || ${column}, ${` ${name}`}) OR instr(' ' || ${column}, ${` ال${name}`}))`;
  return sql`(post.kind = 'joined' AND post.authorId IN
    (SELECT id FROM user WHERE ${isCalled(sql`username`)} OR ${isCalled(sql`searchName`)}))`;
}

/**
 * Whoever knows the username of somebody with a private profile finds them by it, or two such people never could. The post
 * shows in that search alone: no stranger can open it, or write there.
 */
const isNamed = (text: string, { id }: Viewer) => sql`(post.kind = 'joined' AND post.audience = 'everyone'
  AND post.authorId = (SELECT id FROM user WHERE username = ${nameIn(text)})
  AND post.deletedAt IS NULL AND post.hidden = 0 AND post.authorId NOT IN ${hiddenFrom(id)})`;

/** Each word is looked for in every post and name, which all other requests wait for. */
const MOST_WORDS = 8;

/**
 * Looks in the post's own words, but for a hidden city, in the later parts of its thread, and in those that it passes on.
 */
const inWords = (
  viewer: Viewer,
  found: (words: Sql) => Sql,
) => sql`(${found(sql`post.words`)} AND (post.kind NOT GLOB 'sleep_*'
    OR NOT ${isOn(sql`post.authorId`, 'hideCity')} OR ${found(sql`${SLEEP_WORDS}`)})
  OR post.continuedAt IS NOT NULL AND EXISTS (SELECT 1 FROM post AS part
    WHERE ${isPartShown(viewer)} AND ${found(sql`part.words`)})
  OR post.rezembOf IS NOT NULL
  AND EXISTS (SELECT 1 FROM post AS original WHERE original.id = post.rezembOf AND ${found(sql`original.words`)}))`;

/** Every word must stand in the post, in what it is about, in its kind or in its author's name. */
function matching(text: string, viewer: Viewer): Sql {
  const words = [...new Set(soughtWords(text))].slice(0, MOST_WORDS);
  return words.reduce((condition, word) => {
    if (/^#./.test(word)) {
      // A tag ends where its word ends: "#sea" is not "#season".
      const tag = `*${word.replace(/[[\]*?]/g, '[$&]')}[^a-z0-9_ء-ي]*`;
      return sql`${condition} AND ${inWords(viewer, (words) => sql`(' ' || ${words} || ' ') GLOB ${tag}`)}`;
    }
    const name = word.replace(/^@(?=.)/, '');
    const bare = withoutArticle(word);
    // Names keep it: "the feast" is no "Saeed", though the one word lies in the other.
    return sql`${condition} AND (${inWords(viewer, (words) => sql`instr(${words}, ${bare})`)} OR post.authorId IN
      (SELECT id FROM user WHERE instr(username, ${name}) OR instr(searchName, ${name})))`;
  }, sql`1`);
}

const isMain = ({ tab, type }: Query) => type === '' && tab === 'friends';
const isSearch = ({ q }: Query) => q.trim() !== '';

/** The posts that stand in a timeline, whatever is searched for in it. */
export function standingIn(asked: Query, viewer: Viewer): Sql {
  let collected = sql`(${inTab(asked.tab, viewer)} AND ${IS_LISTED})`;
  let isOpen = visibleTo(viewer);
  if (isMain(asked) && isSearch(asked)) {
    collected = sql`(${collected} OR ${joinedAs(asked.q)})`;
    isOpen = sql`(${isOpen} OR ${isNamed(asked.q, viewer)})`;
  }
  // Women's public posts reach every woman, friend or not.
  if (asked.type === 'girls_only') collected = sql`post.audience IN ('girls_only', 'girls_only_public')`;
  // In these words the index of timelines knows its posts. Without them a search would read and sort all that it finds.
  return sql`post.id = post.chainId AND post.deletedAt IS NULL AND ${collected} AND ${isOpen}
    AND NOT EXISTS (SELECT 1 FROM mutedPost WHERE chainId = post.id AND userId = ${viewer.id})`;
}

async function findPage(store: Store, viewer: Viewer, asked: Query) {
  const { limit, q, cursor } = asked;
  const shown = standingIn(asked, viewer);

  // People come first, as their posts may stand far below newer ones: before all who is called just so, then those whose
  // own name begins like it, and not their father's.
  const name = nameIn(q);
  const lifted = isMain(asked)
    ? await store.all<PostRow>(
        sql`SELECT ${POST_COLUMNS} FROM post WHERE ${isSearch(asked) ? joinedAs(q) : sql`timelinePinned = 1`} AND ${shown}
          ORDER BY (SELECT (username = ${name}) * 2 + (instr(username, ${name}) = 1 OR instr(searchName, ${name}) = 1)
            FROM user WHERE user.id = authorId) DESC, createdAt DESC
          LIMIT ${MOST_ON_TOP}`,
      )
    : [];
  const onTop = cursor ? [] : lifted;
  const wanted = limit - onTop.length;
  // A look at the words costs less than one at the rights, and rules out nearly every post.
  const found = await store.all<PostRow & { standsAt: string }>(
    sql`SELECT ${POST_COLUMNS}, post.standsAt FROM post WHERE ${matching(q, viewer)} AND ${shown}
      AND post.id NOT IN ${anyOf(lifted.map(({ id }) => id))}
      AND ${isBehind(cursor, sql`post.standsAt`, sql`post.id`)}
      ORDER BY post.standsAt DESC, post.id DESC LIMIT ${wanted + 1}`,
  );
  const { rows, nextCursor } = pageOf(found, wanted, ({ standsAt }) => standsAt);
  return {
    rows: [...onTop, ...rows],
    // The cover shows it however far down the reader is.
    pinned: !isSearch(asked) && lifted[0] ? { body: lifted[0].body } : null,
    nextCursor,
  };
}

/** The server's only sign that a post was seen is that it was handed out. Authors are not their own viewers. */
export async function markSeen(store: Store, viewer: Viewer, rows: PostRow[]): Promise<void> {
  const ids = rows.filter(({ authorId }) => authorId !== viewer.id).map(({ id }) => id);
  await store.note(sql`INSERT OR IGNORE INTO seen (postId, userId, at)
    SELECT id, ${viewer.id}, ${clock.date()} FROM post
    WHERE id IN ${anyOf(ids)} AND NOT ${isUnseenBy(sql`post.authorId`, viewer.id)}`);
}

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get('/api/mobile/feed', async (request): Promise<FeedPage> => {
    const { viewer } = request;
    const asked = await questionOf(store, request);
    const { rows, pinned, nextCursor } = await findPage(store, viewer, asked);
    // Whoever is found by their name does not learn who has looked for them.
    const met = asked.q.trim() ? rows.filter(({ kind }) => kind !== 'joined') : rows;
    const [posts, friends] = await Promise.all([
      toPosts(house, viewer, rows),
      store.get<{ newest: string | null; hasCircle: number | null; circles: number }>(
        sql`SELECT max(since) AS newest, max(innerCircle) AS hasCircle,
          (SELECT count(*) FROM friendship WHERE innerCircle = 1 AND friendId = ${viewer.id}) AS circles
          FROM friendship WHERE userId = ${viewer.id}`,
      ),
      markSeen(store, viewer, met),
    ]);
    const { newest, hasCircle, circles } = friends!;
    return {
      posts,
      nextCursor,
      user: { id: viewer.id, name: viewer.name, image: viewer.image },
      profile: {
        displayName: viewer.displayName,
        avatarUrl: viewer.image,
        coverUrl: viewer.coverUrl,
        travelMode: Boolean(viewer.travelCity),
        travelCity: viewer.travelCity,
        homeCity: viewer.homeCity,
      },
      pinned,
      ties: `${newest} ${circles}`,
      hasInnerCircleAccess: Boolean(hasCircle || circles),
      hasPrimesAccess: viewer.isPrime,
    };
  });
}
