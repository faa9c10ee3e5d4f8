/*
 * Answers the requests about watching: the desk, titles and their seasons, discussions, search,
 * rankings and the yearly summary's route. Bodies and queries pass a schema first, then titles are
 * looked up in the catalogue, and the work goes to functions that read a person's shelf or shape
 * the answer. Both routes that change something share one helper, so a repeated request is handled
 * alike. What has aired is judged by the date at the viewer's home.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { inWesternDigits } from '@/core/digits';
import { type SentEpisode, WATCH_DESK } from '@/watching/desk/watchDesk';
import type { DiscoverPage } from '@/watching/discover/discoverPage';
import { BOARDS, RANGES, type Rankings, SCOPES } from '@/watching/leaderboard/rankings';
import { type EpisodeDiscussion, STATUSES, type TitleAction } from '@/watching/title/titleDocument';
import { originOf, PUBLIC } from '../base/gate';
import type { House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { notFound, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { profileSettingsOf } from '../profiles/settings';
import { catalogue } from '../titles/catalogue';
import type { Title } from '../titles/title';
import { changeTitle } from './changes';
import { deskOf } from './desk';
import { leaderboardFor } from './leaderboard';
import { listsOf } from './lists';
import { dayAtHome, shelfOf, standingOf } from './shelf';
import { discussionOf, seasonEpisodes, titleDocument } from './titlePage';
import { wrappedFor } from './wrapped';

const TITLE = '/api/mobile/titles/:kind/:id';
const PAGE_SIZE = 24;

const id = z.union([z.string().max(40), z.number()]);
const season = z.number().int();
/**
 * Query values arrive as text and are converted first: '3' passes as 3, '2.5' is refused, and a
 * missing value becomes NaN and is refused too unless a default steps in.
 */
const whole = (min: number, max: number) => z.coerce.number().int().min(min).max(max);

/**
 * `action` picks the shape that the rest must have. A score starts at 1, so a rating is taken back
 * with 'clearRating' and not with 0.
 */
const titleAction = schemaOf<TitleAction>()(
  z.discriminatedUnion('action', [
    z.object({ action: z.literal('status'), status: z.enum([...STATUSES.show, ...STATUSES.movie]) }),
    z.object({ action: z.literal('favorite'), value: z.boolean().optional() }),
    z.object({ action: z.literal('rating'), score: z.number().int().min(1).max(10) }),
    z.object({ action: z.literal('clearRating') }),
    z.object({ action: z.literal('source'), source: z.string().min(1).max(60).nullable() }),
    z.object({ action: z.literal('autoMark'), value: z.boolean() }),
    z.object({ action: z.literal('season'), season, watched: z.boolean() }),
    z.object({ action: z.literal('episode'), season, episodeId: id, watched: z.boolean() }),
    z.object({ action: z.literal('rewatch') }),
  ]),
);

const deskAction = schemaOf<SentEpisode>()(
  z.object({
    action: z.literal('episode'),
    showId: id,
    seasonNumber: season,
    episodeId: id,
  }),
);
/**
 * Once either part is given both are needed: a year without a month is refused.
 */
const deskMonth = z.object({ year: whole(1000, 9999), month: whole(1, 12) });

/**
 * Every field has a default or may be absent, so an empty query is valid and lists the first page
 * of everything.
 */
const search = z.object({
  q: z.string().max(200, 'This search is too long.').default(''),
  type: z.enum(['all', 'movie', 'tv']).default('all'),
  genre: z.string().max(60).default(''),
  year: z.string().max(4).default(''),
  region: z.string().length(2).optional(),
  page: whole(1, 1000).default(1),
});
/**
 * Requests say 'tv' where the catalogue says 'show'; undefined leaves the kind open.
 */
const KINDS = { all: undefined, movie: 'movie', tv: 'show' } as const;

const ranking = z.object({
  board: z.enum(BOARDS).default('watching'),
  range: z.enum(RANGES).default('all'),
  scope: z.enum(SCOPES).default('global'),
});

/**
 * One type serves all the routes below a title, so the parts that only the longer paths have are
 * optional. All of them are text.
 */
interface AtTitle {
  Params: { kind: string; id: string; season?: string; episodeId?: string };
}

function titleCalled({ kind, id }: AtTitle['Params']): Title {
  // Any other kind gives false and ends in the same refusal as an unknown id.
  const title = (kind === 'movie' || kind === 'show') && catalogue.find(kind, id);
  if (!title) throw notFound('We could not find this title.');
  return title;
}

function discover({ q, type, genre, year, region, page }: z.output<typeof search>): DiscoverPage {
  const found = catalogue.search({
    text: q,
    kind: KINDS[type],
    genre,
    year: inWesternDigits(year),
    country: region,
  });
  // Page 2 holds the results at indexes 24 to 47. With exactly 48 found, 48 > 48 is false and
  // there is no third page.
  return {
    results: found
      .slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE)
      .map(({ id, kind, title, year, posterPath }) => ({ id, kind, title, year: Number(year), posterPath })),
    categories: catalogue.genres().map(({ name }) => name),
    hasMore: found.length > page * PAGE_SIZE,
  };
}

export function routes(app: FastifyInstance, { store }: House) {
  const standing = ({ viewer, params }: FastifyRequest<AtTitle>) =>
    standingOf(store, viewer.id, titleCalled(params));

  app.get<{ Querystring: { year?: string; month?: string } }>(WATCH_DESK, async ({ viewer, query }) => {
    const shelf = await shelfOf(store, viewer.id);
    // Without a month the same address gives the plain lists, and the settings need not be read.
    if (!query.year && !query.month) return listsOf(shelf);
    const settings = await profileSettingsOf(store, viewer.id);
    return deskOf(shelf, settings, read(deskMonth, query), dayAtHome(viewer));
  });

  /** Sent again after a lost answer, it must not undo what another device has chosen since. */
  const changeOnce = (request: FastifyRequest, title: Title, change: TitleAction) =>
    once(store, attemptOf(request, 'title', [title.kind, title.id, change]), async () => {
      await changeTitle(store, request.viewer, title, change);
      return { ok: true };
    });

  // The desk can only mark an episode as watched. It builds the same change that a title's page
  // would send, so both take one path.
  app.post(WATCH_DESK, async (request) => {
    const { showId, seasonNumber: season, episodeId } = read(deskAction, request.body);
    const show = titleCalled({ kind: 'show', id: String(showId) });
    return changeOnce(request, show, { action: 'episode', season, episodeId, watched: true });
  });

  app.get<AtTitle>(TITLE, async (request) =>
    titleDocument(await standing(request), originOf(request), dayAtHome(request.viewer)),
  );

  app.post<AtTitle>(TITLE, async (request) =>
    changeOnce(request, titleCalled(request.params), read(titleAction, request.body)),
  );

  // A season that is no number becomes NaN, which equals no season, and so is refused as not
  // found.
  app.get<AtTitle>(`${TITLE}/seasons/:season`, async (request) =>
    seasonEpisodes(await standing(request), Number(request.params.season), dayAtHome(request.viewer)),
  );

  app.get<AtTitle>(
    `${TITLE}/seasons/:season/episodes/:episodeId`,
    async ({ viewer, params }): Promise<EpisodeDiscussion> => {
      const show = titleCalled(params);
      // Both the season and the id must fit, so an episode under the wrong season is not found.
      // Episodes still to air are found too.
      const episode = show.episodes.find(
        ({ season, id }) => season === Number(params.season) && id === Number(params.episodeId),
      );
      if (!episode) throw notFound('We could not find this episode.');
      return { posts: await discussionOf(store, viewer, show, episode) };
    },
  );

  app.get('/api/mobile/discover', async ({ query }) => discover(read(search, query)));

  app.get('/api/mobile/leaderboard', async ({ viewer, query }): Promise<Rankings> => {
    // The total is dropped here; only the rows go out.
    const { rows } = await leaderboardFor(store, viewer, read(ranking, query));
    return { rows, viewerId: viewer.id };
  });

  app.get('/api/mobile/wrapped', ({ viewer }) => wrappedFor(store, viewer));

  // The link of an invitation.
  for (const kind of ['movie', 'show']) {
    // The id arrives decoded and must be encoded again, or one with a slash would spread over two
    // parts of the new path.
    app.get<AtTitle>(`/${kind}/:id`, PUBLIC, async ({ params }, reply) =>
      reply.redirect(`/title/${kind}/${encodeURIComponent(params.id)}`),
    );
  }
}
