// Counts each online match that was played on this phone, wherever its end is met: whoever is out of a match, or waits for
// the others, goes elsewhere meanwhile.
import { storedValue } from '@/core/data/storedValue';
import { recordGame } from '../rewards/progressStore';
import type { ArcadeRoom } from './room';
import { hasWon } from './screen/standing';

/** Matches that were called off stay in it until later ones take their places. */
const MOST = 20;

/** The ids of the tables whose match has been seen here, and not counted yet. */
const underWay = storedValue<string[]>('zemb.arcade.underWay.v1', {
  fallback: [],
  parse: (text) => JSON.parse(text).map(String),
});

export async function countMatch(room: ArcadeRoom): Promise<void> {
  const { id, game, status, counts, mySeat, matchTiming } = room;
  if (status !== 'finished') return;
  await underWay.load();
  // From here on nobody comes in between: two screens may hear of the end at the same moment.
  if (!underWay.get().includes(id)) return;
  void underWay.update((held) => held.filter((other) => other !== id));
  if (counts !== false) recordGame(game, hasWon(room, mySeat), false, matchTiming?.finishedAtMs ?? undefined);
}

/** For each state of a table that is open on this phone. */
export async function followMatch(room: ArcadeRoom): Promise<void> {
  const { id, status, mySeat } = room;
  // The Storyteller neither wins nor loses.
  const isPlayed = status === 'playing' && mySeat !== null && mySeat >= 0;
  if (!isPlayed) return countMatch(room);
  if (!(await underWay.load()).includes(id)) await underWay.update((held) => [...held, id].slice(-MOST));
}
