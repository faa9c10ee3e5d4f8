/*
 * Turns the summary into the cards of the deck, as plain texts and colours, with nothing drawn
 * here. The order of the returned array is the order in which the reader turns the cards. The
 * genre card comes from a helper that returns a list, so it can be absent: the deck has six cards
 * with genres and five without.
 */
import { howMany } from '@/core/howMany';

export interface WrappedSummary {
  name: string;
  stats: {
    hours: number;
    episodes: number;
    movies: number;
    seriesCompleted: number;
    /** How many titles of each genre. */
    genres: Record<string, number>;
    streak: number;
    maxPerDay: number;
  };
  /** 0 or less for somebody who is not ranked. */
  rank: number;
  totalRanked: number;
  exportUnlocked: boolean;
}

export interface WrappedCard {
  title: string;
  value: string;
  caption: string;
  colors: [start: string, end: string];
}

function genreCards(genres: Record<string, number>): WrappedCard[] {
  // Sorting is stable: of equal counts the first wins.
  const top = Object.entries(genres).sort(([, one], [, other]) => other - one);
  // Slicing, where top[0] would be undefined for no genres, gives an empty list and thus no card.
  // With { Drama: 4, Comedy: 7 } the sorted list starts with Comedy, and the card tells of its 7
  // titles.
  return top.slice(0, 1).map(([name, count]) => ({
    title: 'Your genre',
    value: name,
    caption: `${howMany(count, 'title')} and counting.`,
    colors: ['#ffcf7a', '#ff7a90'],
  }));
}

/**
 * A best day of more than one episode is told first, even when there is no streak. Otherwise a
 * running streak has no caption, and only a streak of 0 gets the invitation.
 */
function streakCaption({ streak, maxPerDay }: WrappedSummary['stats']): string {
  if (maxPerDay > 1) return `Best binge: ${maxPerDay} episodes in one day.`;
  return streak ? '' : 'Watch today to start one.';
}

/** The first name of a whole one. Some have two words, and "عبد" alone is an insult. */
const FIRST_NAME = /^(?:(?:عبد|[أا]بو|[أا]م|Abd|Abdul|Abu|Umm?) )?\S*/i;

export function wrappedDeck({ name, stats, rank, totalRanked }: WrappedSummary): WrappedCard[] {
  const { hours, episodes, movies, seriesCompleted, genres, streak } = stats;
  // The match cannot be null, since every part of the pattern is optional; an empty name gives an
  // empty value. "Anna Maria" becomes "Anna", but "Abu One Two" becomes "Abu One". Days are
  // rounded down, so 50 hours make 2 full days and 20 hours make 0. The streak and the rank each
  // have words of their own for 0, so neither shows a bare number there.
  return [
    {
      title: 'Your Zemb',
      value: name.match(FIRST_NAME)![0],
      caption: "Here's your story so far.",
      colors: ['#c689ff', '#7ab8ff'],
    },
    {
      title: 'Time watched',
      value: `${hours}h`,
      caption: `${howMany(Math.floor(hours / 24), 'full day')} of screen time.`,
      colors: ['#7ab8ff', '#6ee7a8'],
    },
    {
      title: 'You watched',
      value: `${howMany(episodes, 'ep')} · ${howMany(movies, 'film')}`,
      caption: `${seriesCompleted} series finished start to finish.`,
      colors: ['#6ee7a8', '#ffcf7a'],
    },
    ...genreCards(genres),
    {
      title: 'Streak',
      value: streak ? howMany(streak, 'day') : 'No streak yet',
      caption: streakCaption(stats),
      colors: ['#ff7a90', '#c689ff'],
    },
    {
      title: 'Leaderboard',
      value: rank > 0 ? `#${rank}` : 'Unranked',
      caption: `Out of ${howMany(totalRanked, 'watcher')} on Zemb.`,
      colors: ['#c689ff', '#ffcf7a'],
    },
  ];
}
