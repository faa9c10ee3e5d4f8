// npm run bench [name…]: the speed figures, as a table. Each *.bench.ts file below measures one area.
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync } from 'node:fs';
import { basename, join } from 'node:path';

export interface BenchRow {
  /** The work that was measured. */
  what: string;
  figure: string;
  aim: string;
}

const ENDING = '.bench.ts';
const LONGEST_AREA_MS = 15 * 60_000;
const COLUMNS = ['what', 'figure', 'aim'] as const;

/** In a process of its own, so that no area meets another's heap, timers or failure. Nothing, if it failed. */
async function measured(file: string): Promise<BenchRow[] | undefined> {
  const child = fork(join(import.meta.dirname, 'oneArea.ts'), [file], { timeout: LONGEST_AREA_MS });
  let rows: BenchRow[] | undefined;
  child.on('message', (told) => {
    rows = told as BenchRow[];
  });
  await once(child, 'close');
  return rows;
}

function tableOf(rows: BenchRow[]): string {
  const lines = [[...COLUMNS], ...rows.map((row) => COLUMNS.map((key) => row[key]))];
  const widths = COLUMNS.map((_, column) => Math.max(...lines.map((cells) => cells[column].length)));
  return lines
    .toSpliced(
      1,
      0,
      widths.map((width) => '-'.repeat(width)),
    )
    .map((cells) => `| ${cells.map((cell, column) => cell.padEnd(widths[column])).join(' | ')} |`)
    .join('\n');
}

const wanted = process.argv.slice(2);
const nameOf = (file: string) => basename(file, ENDING);
const files = readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith(ENDING))
  .filter((file) => wanted.length === 0 || wanted.some((start) => nameOf(file).startsWith(start)));

const rows: BenchRow[] = [];
for (const file of files) {
  const area = nameOf(file);
  const started = performance.now();
  const found = await measured(file);
  console.log(
    `${area}: ${found ? 'measured in' : 'FAILED after'} ${Math.round((performance.now() - started) / 1000)} s`,
  );
  // Told at once as well, for a run that is broken off.
  if (files.length > 1) for (const { what, figure } of found ?? []) console.log(`  ${what}: ${figure}`);
  rows.push(...(found ?? [{ what: area, figure: 'failed, see above', aim: '' }]));
  if (!found) process.exitCode = 1;
}
console.log(`\n${tableOf(rows)}`);
