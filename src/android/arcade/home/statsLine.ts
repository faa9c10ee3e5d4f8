/*
 * Sums up a player in one line from wins or games played, best rank and streak, leaving out what
 * is zero or absent.
 */
import { dotted } from '@/core/dotted';
import { counted, type Pair } from '@/design/sentence';
import { type ArcadeProgress, playStreak, totals } from '../progress';

/** What the home says of a player under the name. `day` is the phone's own. */
export function statsLine(progress: ArcadeProgress, day: string, pick: (pair: Pair) => string): string {
  const { wins, played } = totals(progress);
  const streak = playStreak(progress, day);
  // With 0 wins and 4 games played, the games are counted instead of the wins.
  const parts = [
    wins > 0 && pick([wins === 1 ? '{wins} win' : '{wins} wins', 'مرات الفوز: {wins}', { wins }]),
    wins === 0 &&
      played > 0 &&
      pick([
        '{played} played',
        counted(played, 'لعبة وحدة', 'لعبتين', '{played} ألعاب', '{played} لعبة'),
        { played },
      ]),
    progress.bestRank && `#${progress.bestRank}`,
    streak > 0 && `🔥 ${streak}`,
  ];
  // An empty line gives way to the greeting.
  return dotted(...parts) || pick(['Ready to play', 'جاهز للعب']);
}
