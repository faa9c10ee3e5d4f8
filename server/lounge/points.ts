/**
 * The lounge's game, whole. A post has a day to reach the score of `PROOF`, or it vanishes. Its stake is paid when it
 * is published, and comes back doubled with the proof. Hidden commands and the entry key pay each member once.
 */
import { DAY } from '../base/clock';

export const TIME_TO_PROVE = DAY;

/** The shell prints the points of a find by itself. */
export const POINTS = { welcome: 10, provenPost: 5, firstFind: 10, laterFind: 5, key: 20 };

export const winnings = (stake: number) => POINTS.provenPost + 2 * stake;

/** Root pins, deletes, and writes keys and hidden commands. The admins are root from the start. */
const RANKS = [
  { name: 'user', at: 0 },
  { name: 'hacker', at: 25 },
  { name: 'wizard', at: 100 },
  { name: 'root', at: 500 },
];

export interface Standing {
  points: number;
  isAdmin: number | boolean;
}

export const nextRank = ({ points, isAdmin }: Standing) =>
  isAdmin ? undefined : RANKS.find(({ at }) => at > points);

export const rankOf = ({ points, isAdmin }: Standing) =>
  RANKS.findLast(({ at }) => isAdmin || at <= points)!.name;
