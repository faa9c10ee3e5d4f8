import { storedValue } from '@/core/data/storedValue';
import { type Game, isGame, isOffered } from '../catalogue';

export const FAVOURITE_SLOTS = 4;

/** Newest first; one list for the phone. */
export const favouriteGames = storedValue<Game[]>('zemb.arcade.favourites.v1', {
  fallback: [],
  parse: (text) => text.split(',').filter(isGame).filter(isOffered).slice(0, FAVOURITE_SLOTS),
  format: (games) => games.join(','),
});

/** A fifth favourite pushes the oldest one out. */
export function toggleFavourite(game: Game): void {
  // Decided by what the player sees: a stored list that is read later must not turn the tap around.
  const adding = !favouriteGames.get().includes(game);
  void favouriteGames.update((held) => {
    const others = held.filter((each) => each !== game);
    return adding ? [game, ...others].slice(0, FAVOURITE_SLOTS) : others;
  });
}
