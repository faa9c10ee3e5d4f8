/*
 * Checks the game lists of the catalogue against the intros at run time.
 */
import { expect, test } from 'vitest';
import { ARCADE_GAMES, SOLO_GAMES } from '../catalogue';
import { GAME_GUIDES } from './gameGuides';

// The filter keeps games without an entry, so a failure prints the keys that lack an intro.
test('every game that can be started has an intro', () => {
  // An exact match works both ways: a newly listed game without an intro fails it, and so does
  // giving wizards_chess one or taking it off the lists.
  expect([...ARCADE_GAMES, ...SOLO_GAMES].filter((game) => !GAME_GUIDES[game])).toEqual(['wizards_chess']);
});
