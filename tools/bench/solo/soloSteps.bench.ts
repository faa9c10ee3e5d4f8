/*
 * Has soloSteps.ts play its games in Hermes and turns each result into a row, in the order in
 * which they were printed.
 */
import { fileURLToPath } from 'node:url';
import { runInHermes } from '../hermes';
import type { BenchRow } from '../run';
import type { StepTimes } from './soloSteps';

export default async function soloSteps(): Promise<BenchRow[]> {
  const entry = fileURLToPath(new URL('soloSteps.ts', import.meta.url));
  const rows = await runInHermes<StepTimes[]>(entry);
  return rows.map(({ game, steps, median, slowest }) => ({
    what: `${game} in Hermes, median of ${steps}`,
    figure: `${median.toFixed(2)} ms, slowest ${slowest.toFixed(2)} ms`,
    aim: '4 ms',
  }));
}
