/*
 * Shapes what a title's page shows: the title with the person's own state, the episodes of a
 * season, and the posts about an episode. The first two are worked out from a standing that the
 * caller has read and the date at home, without the store; the discussion is queried. Lists and
 * counts of episodes take in the aired ones alone.
 */
import type {
  DiscussionPost,
  SeasonEpisodes,
  TitleDocument,
  TitleSeason,
} from '@/watching/title/titleDocument';
import { notFound } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { visibleTo } from '../timeline/access';
import type { Episode, Provider, Title } from '../titles/title';
import { airedEpisodes, hasEnded, isOut, type Shelved } from './shelf';

const POSTS_SHOWN = 50;

function seasonsOf({ title, seen }: Shelved, today: string): TitleSeason[] {
  const aired = airedEpisodes(title, today);
  // A Set keeps the order of first appearance, so seasons come as the episodes do, and one with
  // nothing aired is absent: 1, 1, 2 gives 1 and 2.
  return [...new Set(aired.map(({ season }) => season))].map((number) => {
    const episodes = aired.filter(({ season }) => season === number);
    return {
      number,
      name: `Season ${number}`,
      episodeCount: episodes.length,
      watchedCount: episodes.filter(({ id }) => seen.has(id)).length,
    };
  });
}

function airStatusOf(title: Title, today: string): string {
  // The order matters: films must be answered before `hasEnded`, which compares counts of
  // episodes. A show with 18 of 20 aired is 'Returning'.
  if (!isOut(title, today)) return `Out ${title.releaseDate}`;
  if (title.kind === 'movie') return 'Released';
  return hasEnded(title, today) ? 'Ended' : 'Returning';
}

export function titleDocument(standing: Shelved, origin: string, today: string): TitleDocument {
  const { title, status, favoritedAt, rating, source, autoMark } = standing;
  const seasons = seasonsOf(standing, today);
  const provider = ({ key, name, logoPath }: Provider) => ({
    key,
    name,
    logo: logoPath ? `${origin}/t/p/w154${logoPath}` : '',
  });
  // The number of seasons counts only those with an aired episode. Stored values are turned into
  // yes or no: the time of favouriting by being there at all, `autoMark` by being 1.
  return {
    title: {
      name: title.title,
      year: title.year,
      runtime: title.runtime,
      numberOfSeasons: seasons.length,
      airStatus: airStatusOf(title, today),
      rating: title.rating,
      genres: title.genres.map(({ name }) => name),
      overview: title.overview,
      backdropPath: title.backdropPath,
      posterPath: title.posterPath,
      cast: title.cast,
      seasons,
    },
    state: { status, favorited: favoritedAt !== null, rating, watchSource: source },
    availability: Object.fromEntries(
      Object.entries(title.offers).map(([country, { stream, free }]) => [
        country,
        { stream: stream.map(provider), free: free.map(provider) },
      ]),
    ),
    autoMarkPrevious: autoMark === 1,
  };
}

export function seasonEpisodes({ title, seen }: Shelved, season: number, today: string): SeasonEpisodes {
  const episodes = airedEpisodes(title, today).filter((episode) => episode.season === season);
  // An unknown season and one that has not begun get the same answer.
  if (episodes.length === 0) throw notFound('We could not find this season.');
  return {
    episodes: episodes.map(({ id, number, name, airDate, runtime, rating, stillPath, overview }) => ({
      episodeId: id,
      episodeNumber: number,
      name,
      airDate,
      runtime,
      voteAverage: rating,
      stillPath,
      overview,
      watched: seen.has(id),
    })),
  };
}

/** The posts about an episode, then those about its season, which is as close as the composer comes. */
export async function discussionOf(
  store: Store,
  viewer: Viewer,
  show: Title,
  { season, number }: Episode,
): Promise<DiscussionPost[]> {
  // `IS` gives 0 where a post lacks these fields; `=` would give NULL, which sorts apart from 0.
  // The condition is used twice, to choose the posts and to put those about the episode first.
  const isAboutEpisode = sql`(details ->> 'episodeSeasonNumber' IS ${season} AND details ->> 'episodeNumber' IS ${number})`;
  // The expression for the show is written as in the index `postAboutShow`, so that SQLite can use
  // it.
  const posts = await store.all<{ id: string; body: string; spoiler: number | null }>(
    sql`SELECT id, body, details ->> 'spoiler' AS spoiler FROM post
      WHERE json_extract(details, '$.showId') = ${show.id} AND rezembOf IS NULL
        AND (${isAboutEpisode} OR (details ->> 'targetType' = 'show' AND details ->> 'seasonNumber' = ${season}))
        AND ${visibleTo(viewer)}
      ORDER BY ${isAboutEpisode} DESC, createdAt DESC LIMIT ${POSTS_SHOWN}`,
  );
  // The text of a spoiler is held back here: the reader gets its id and the mark with an empty
  // body.
  return posts.map(({ id, body, spoiler }) => ({ id, spoiler: !!spoiler, body: spoiler ? '' : body }));
}
