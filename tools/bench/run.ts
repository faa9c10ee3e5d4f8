// npm run bench [name…]: the speed figures, as a table. Each *.bench.ts file here measures one area.
import { readdirSync } from 'node:fs';

export interface BenchRow {
  /** The work that was measured. */
  what: string;
  figure: string;
  aim: string;
}

const wanted = process.argv.slice(2);
const files = readdirSync(import.meta.dirname)
  .filter((name) => name.endsWith('.bench.ts'))
  .filter((name) => wanted.length === 0 || wanted.some((area) => name.startsWith(area)));

const rows: BenchRow[] = [];
for (const file of files) {
  const measure = (await import(`./${file}`)).default as () => Promise<BenchRow[]>;
  rows.push(...(await measure()));
}

const width = (key: keyof BenchRow) => Math.max(key.length, ...rows.map((row) => row[key].length));
const line = (row: BenchRow) =>
  `| ${row.what.padEnd(width('what'))} | ${row.figure.padEnd(width('figure'))} | ${row.aim.padEnd(width('aim'))} |`;
console.log(line({ what: 'what', figure: 'figure', aim: 'aim' }));
console.log(
  line({
    what: '-'.repeat(width('what')),
    figure: '-'.repeat(width('figure')),
    aim: '-'.repeat(width('aim')),
  }),
);
for (const row of rows) console.log(line(row));
process.exit(0);
