/*
 * Runs one script of bot matches in Hermes and then in Node, and makes a report row of each Hermes
 * result, paired by index with Node's because the script lists its games in a fixed order.
 */
import { fileURLToPath } from 'node:url';
import { runInHermes, runInNode } from '../hermes';
import type { BenchRow } from '../run';
import type { BotTimes } from './botMoves';

export default async function bots(): Promise<BenchRow[]> {
  const entry = fileURLToPath(new URL('botMoves.ts', import.meta.url));
  const phone = await runInHermes<BotTimes[]>(entry);
  const node = await runInNode<BotTimes[]>(entry);
  return phone.map(({ game, moves, slowest, slice }, i) => ({
    what: `Slowest of ${moves} bot moves in Hermes: ${game}`,
    figure: `${slowest.toFixed(0)} ms, longest slice ${slice.toFixed(0)} ms (Node ${node[i].slowest.toFixed(1)} ms)`,
    aim: '100 ms, no slice over 50 ms',
  }));
}
