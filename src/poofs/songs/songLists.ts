/*
 * Keeps two stored lists of songs, newest first, and compares songs by `songKey` alone, so a
 * different artwork does not make a second entry.
 */
import { storedValue } from '@/core/data/storedValue';
import type { BoofAudio } from '../boof';

export type PoofSong = Omit<BoofAudio, 'soundId'>;

const MOST_RECENT = 8;

/** Two songs with the same key are the same song. */
export const songKey = ({ trackId, title, artist }: PoofSong): string =>
  trackId || `${title}:${artist ?? ''}`;

const songList = (key: string) =>
  storedValue<PoofSong[]>(key, {
    fallback: [],
    // Entries that are null or lack a title are dropped, as rows and keys need one.
    parse: (text) =>
      JSON.parse(text).filter((song: Partial<PoofSong> | null) => typeof song?.title === 'string'),
  });

export const recentSongs = songList('zemb.poof.recentSounds.v1');
export const favoriteSongs = songList('zemb.poof.favoriteSongs.v1');

const without = (songs: PoofSong[], song: PoofSong) =>
  songs.filter((each) => songKey(each) !== songKey(song));

export const isAmong = (songs: PoofSong[], song: PoofSong): boolean =>
  without(songs, song).length < songs.length;

/**
 * The song leaves its old place before it goes in front; with eight held, a new ninth pushes out
 * the last.
 */
export const rememberSong = (song: PoofSong) =>
  recentSongs.update((held) => [song, ...without(held, song)].slice(0, MOST_RECENT));

export const toggleFavorite = (song: PoofSong) =>
  favoriteSongs.update((held) => (isAmong(held, song) ? without(held, song) : [song, ...held]));
