import type { Month, ReleaseEntry, SuggestionEntry, WatchDesk } from '@/watching/desk/watchDesk';
import type { ProfileSettings } from '../profiles/settings';
import { catalogue } from '../titles/catalogue';
import type { Release, Title } from '../titles/title';
import { genreCounts } from './lists';
import { isOut, nextEpisode, type Shelved } from './shelf';

/** With less put aside, new titles join it up to this many. */
const SUGGESTED = 9;
/** They are taken from this many of the best. */
const CONSIDERED = 200;
/** What lifts a title, in points of its rating. */
const LIFT = { preferredGenre: 3, watchedGenre: 1.5 };

/**
 * All that the person has put aside, for it is listed nowhere else, then good titles of the genres that they chose in the
 * settings or watch. Whoever has only rated one has seen it; whoever has only said where they watch it may be about to.
 */
function suggestionsFor(shelf: Shelved[], settings: ProfileSettings, today: string): SuggestionEntry[] {
  const watched = genreCounts(shelf);
  const most = Math.max(1, ...Object.values(watched));
  const preferred = { movie: settings.preferredMovieGenreIds, show: settings.preferredTvGenreIds };
  const appeal = (title: Title) =>
    title.rating +
    (title.genres.some(({ id }) => preferred[title.kind].includes(id)) ? LIFT.preferredGenre : 0) +
    (LIFT.watchedGenre * Math.max(0, ...title.genres.map(({ name }) => watched[name] ?? 0))) / most;
  const byAppeal = (one: Title, other: Title) => appeal(other) - appeal(one);
  const putAside = shelf.filter(({ status }) => status === 'watchlist').map(({ title }) => title);
  const keyOf = ({ kind, id }: Title) => `${kind}-${id}`;
  const known = new Set(
    shelf
      .filter(({ status, rating, favoritedAt }) => status || rating || favoritedAt)
      .map(({ title }) => keyOf(title)),
  );
  const fresh = catalogue
    .search({})
    .slice(0, CONSIDERED)
    .filter((title) => isOut(title, today) && !known.has(keyOf(title)));
  return [...putAside.sort(byAppeal), ...fresh.sort(byAppeal)]
    .slice(0, Math.max(SUGGESTED, putAside.length))
    .map(({ kind, id, title, posterPath, year, rating }) => ({
      kind,
      id,
      title,
      posterPath,
      year: Number(year),
      rating,
    }));
}

function releaseEntry({ date, title: { id, title, posterPath }, episode }: Release): ReleaseEntry {
  if (!episode) return { date, title, posterPath, kind: 'movie', movieId: id };
  const { season: seasonNumber, number: episodeNumber, name: episodeName } = episode;
  return { date, title, posterPath, kind: 'episode', showId: id, seasonNumber, episodeNumber, episodeName };
}

export function deskOf(
  shelf: Shelved[],
  settings: ProfileSettings,
  { year, month }: Month,
  today: string,
): WatchDesk {
  const followed = shelf
    .filter(({ status }) => status === 'watching' || status === 'completed')
    .map((standing) => {
      const next = nextEpisode(standing, today);
      // A show that goes on counts as new, or it would stand behind all that was given up meanwhile.
      const movedAt = [standing.statusAt ?? '', next?.airDate ?? ''].sort()[1];
      return { show: standing.title, next, movedAt };
    })
    .sort((one, other) => other.movedAt.localeCompare(one.movedAt));
  return {
    year,
    month,
    upNext: followed.flatMap(({ show, next }) =>
      next
        ? {
            showId: show.id,
            showTitle: show.title,
            posterPath: show.posterPath,
            seasonNumber: next.season,
            episodeNumber: next.number,
            episodeName: next.name,
            episodeId: next.id,
          }
        : [],
    ),
    caughtUp: followed
      .filter(({ next }) => !next)
      .map(({ show: { id, title, posterPath } }) => ({ showId: id, title, posterPath })),
    upcoming: catalogue.releases(`${year}-${String(month).padStart(2, '0')}`).map(releaseEntry),
    suggestions: suggestionsFor(shelf, settings, today),
  };
}
