/** A catalogue in which everything is made up. What is new in it lies around the day on which the server starts. */
import { DAY, utcDay } from '@/core/time/dates';
import type { TitleKind } from '@/watching/title/titleDocument';
import { fits } from '../../timeline/searchText';
import type { SceneName } from '../art/scenes';
import { between, chance } from '../chance';
import type { Catalogue, Genre, Release, Title } from '../title';
import { castOf, episodesOf, offersOf } from './details';
import { FILMS } from './films';
import { SHOWS } from './shows';

export interface InventedTitle extends Title {
  otherName: string;
  scene: SceneName;
}

const GENRES: Genre[] = [
  ...['Action', 'Adventure', 'Animation', 'Comedy', 'Crime', 'Documentary', 'Drama'],
  ...['Family', 'Fantasy', 'History', 'Horror', 'Mystery', 'Romance', 'Science Fiction', 'Thriller'],
].map((name, index) => ({ id: index + 1, name }));

const startedAt = Date.now();
const fromToday = (days: string) => startedAt + Number(days) * DAY;

function titleFrom(kind: TitleKind, line: string): InventedTitle {
  const [id, title, otherName, when, genres, scene, overview, size, onAir] = line.split(' | ');
  const random = chance(Number(id));
  const language = /\p{Script=Arabic}/u.test(title) ? 'ar' : 'en';
  const dayOfYear = between(5, 150, random);
  const yearsLater = (years: number) => Date.UTC(Number(when) + years, 0, dayOfYear);
  const released = /^[+-]/.test(when) ? fromToday(when) : yearsLater(0);
  const isOut = released <= startedAt;
  const episodeLength = /Comedy|Animation/.test(genres) ? 24 : 48;
  const facts = {
    id,
    cast: castOf(id, language, random),
    runtime: kind === 'movie' ? between(84, 138, random) : episodeLength,
    rating: isOut ? between(64, 91, random) / 10 : 0,
  };
  const [seasons, length] = size ? size.split('×').map(Number) : [0, 0];
  const starts = Array.from({ length: seasons }, (_, index) =>
    onAir && index === seasons - 1 ? fromToday(onAir) : yearsLater(index),
  );
  return {
    ...facts,
    kind,
    title,
    otherName,
    overview,
    scene: scene as SceneName,
    year: utcDay(released).slice(0, 4),
    releaseDate: utcDay(released),
    genres: genres.split(', ').flatMap((name) => GENRES.filter((genre) => genre.name === name)),
    posterPath: `/${id}.webp`,
    backdropPath: `/${id}-0.webp`,
    episodes: episodesOf(facts, { starts, length }, language, random),
    offers: isOut ? offersOf(random) : {},
  };
}

const titlesFrom = (kind: TitleKind, table: string) =>
  table
    .trim()
    .split('\n')
    .map((line) => titleFrom(kind, line));

const titles = [...titlesFrom('movie', FILMS), ...titlesFrom('show', SHOWS)].sort(
  (one, other) => other.rating - one.rating,
);

/** Here no film shares its id with a show. */
export const inventedById = new Map(titles.map((title) => [title.id, title]));

const releases = titles
  .flatMap((title): Release[] =>
    title.kind === 'movie'
      ? [{ date: title.releaseDate, title }]
      : title.episodes.map((episode) => ({ date: episode.airDate, title, episode })),
  )
  .sort((one, other) => one.date.localeCompare(other.date));

export const invented: Catalogue = {
  find(kind, id) {
    const title = inventedById.get(id);
    return title?.kind === kind ? title : undefined;
  },
  search: ({ text, kind, genre, year = '', country }) =>
    titles.filter(
      (title) =>
        (!kind || title.kind === kind) &&
        (!genre || title.genres.some(({ name }) => name === genre)) &&
        title.year.startsWith(year) &&
        (!country || Object.hasOwn(title.offers, country)) &&
        (!text || fits(text, title.title, title.otherName)),
    ),
  genres: () => GENRES,
  releases: (month) => releases.filter(({ date }) => date.startsWith(month)),
};
