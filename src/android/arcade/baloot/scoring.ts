/*
 * Turns the raw points and tricks of a finished hand into the game points each team is awarded.
 * Raw card points are first split into a fixed total, then a sweep, a failed purchase or a double
 * may give everything to one side. Projects arrive already filtered to those that count; they are
 * credited by their holder's seat, with no second comparison.
 */
import { type BalootMode, balootTeamOf } from '@/android/arcade/baloot/cards';
import type { BalootHandResult } from '@/android/arcade/baloot/state';
import { addToTeam, otherTeam, type Team, type TeamPair } from '@/android/arcade/seats';

/** Game points of a whole hand, and of one that swept all eight tricks. */
const HAND_POINTS = { hokum: 16, sun: 26 };
const KABOOT_POINTS = { hokum: 25, sun: 44 };

/**
 * A remainder of 5 goes down and 6 goes up: 85 gives 8, 86 gives 9.
 */
export const roundHokumPoints = (raw: number): number => Math.floor(raw / 10) + (raw % 10 >= 6 ? 1 : 0);

export const roundSunPoints = (raw: number): number => Math.round((raw * 2) / 10);

export function splitBalootTrickPoints(trickRaw: TeamPair, mode: BalootMode): TeamPair {
  const total = HAND_POINTS[mode];
  if (trickRaw[0] === trickRaw[1]) return [total / 2, total / 2];
  const raw = Math.max(...trickRaw);
  // Rounding both sides could miss the total: 76 and 86 would make 8 + 9 = 17. So the larger is
  // rounded, 9, and the other gets 16 - 9 = 7.
  const more = Math.min(total, mode === 'hokum' ? roundHokumPoints(raw) : roundSunPoints(raw));
  return trickRaw[0] > trickRaw[1] ? [more, total - more] : [total - more, more];
}

export type BalootScoringInput = Pick<
  BalootHandResult,
  | 'handNumber'
  | 'mode'
  | 'trumpSuit'
  | 'buyerSeat'
  | 'multiplier'
  | 'trickRaw'
  | 'tricksWon'
  | 'projects'
  | 'projectWinnerTeam'
  | 'balootTeam'
>;

export function scoreBalootHand(input: BalootScoringInput): BalootHandResult {
  const { mode, multiplier, trickRaw, tricksWon, projects } = input;
  const buyers = balootTeamOf(input.buyerSeat);
  const defenders = otherTeam(buyers);

  let projectRaw: TeamPair = [0, 0];
  let projectPoints: TeamPair = [0, 0];
  for (const project of projects) {
    const team = balootTeamOf(project.seat);
    projectRaw = addToTeam(projectRaw, team, project.raw);
    projectPoints = addToTeam(projectPoints, team, project.points);
  }
  const allProjectPoints = projectPoints[0] + projectPoints[1];
  const trickPoints = splitBalootTrickPoints(trickRaw, mode);

  // The index found is the team number; -1 means that neither team has all eight.
  const sweeper = tricksWon.indexOf(8);
  const kabootTeam = sweeper < 0 ? null : (sweeper as Team);
  // Compared in raw points with projects included, before rounding: 80 + 50 against 82 saves the
  // buyers. Baloot has no part in it, and a level hand is not Khasara.
  const buyersAheadBy = trickRaw[buyers] + projectRaw[buyers] - trickRaw[defenders] - projectRaw[defenders];
  const khasara = kabootTeam === null && buyersAheadBy < 0;

  let awarded: TeamPair = [0, 0];
  if (kabootTeam !== null) {
    awarded[kabootTeam] = (KABOOT_POINTS[mode] + allProjectPoints) * multiplier;
  } else if (khasara || (multiplier > 1 && buyersAheadBy > 0)) {
    // The winner takes the whole hand and all projects, whoever held them. A doubled hand that
    // ends level falls through to the split below.
    awarded[khasara ? defenders : buyers] = (HAND_POINTS[mode] + allProjectPoints) * multiplier;
  } else {
    awarded = [
      (trickPoints[0] + projectPoints[0]) * multiplier,
      (trickPoints[1] + projectPoints[1]) * multiplier,
    ];
  }

  // King and Queen of trump always count, and are never doubled.
  const balootTeam = mode === 'hokum' ? input.balootTeam : null;
  if (balootTeam !== null) awarded = addToTeam(awarded, balootTeam, 2);

  return {
    handNumber: input.handNumber,
    mode,
    trumpSuit: input.trumpSuit,
    buyerSeat: input.buyerSeat,
    buyerTeam: buyers,
    multiplier,
    trickRaw: [...trickRaw],
    tricksWon: [...tricksWon],
    projectRaw,
    projectPoints,
    projectWinnerTeam: input.projectWinnerTeam,
    projects,
    trickPoints,
    balootTeam,
    khasara,
    kabootTeam,
    awarded,
  };
}
