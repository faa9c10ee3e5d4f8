import { readdirSync, readFileSync } from 'node:fs';
import { join, sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, it } from 'vitest';
import { failures } from './failures';
import { ARABIC_BY_ENGLISH, failureIn } from './lookedUp';

const root = fileURLToPath(new URL('../../..', import.meta.url));

const codeIn = (folder: string) =>
  readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    .map((name) => join(folder, name).replaceAll(sep, '/'))
    .filter((path) => /(?<!\.test)\.tsx?$/.test(path) && !path.includes('design/catalog/'))
    .map((path) => ({ path, code: readFileSync(join(root, path), 'utf8') }));

it('every failure of the catalogue is still said in these very words', () => {
  const code = ['src', 'server'].flatMap(codeIn).map((file) => file.code);
  const all = code.join('');
  const unsaid = failures
    .map(([english]) => english)
    .filter((text) => !all.includes(`'${text}'`) && !all.includes(`"${text}"`));
  expect(unsaid).toEqual([]);
}, 60_000);

/** These speak to whoever runs the server, hold what people wrote, or have both languages; the lounge knows English alone. */
const NO_REFUSALS =
  /^server\/(lounge|main|site|arcade\/staging|base\/(database|folder|sql|tables|trouble|web)|design\/publication|status\/words)|demo/;

/** A sentence in quotes without Arabic beside it. */
const SENTENCE =
  /(?<![\u0600-\u06ff].*)(['"`])([A-Z](?:(?!\1).)* (?:(?!\1).)*\.)\1(?!,\s*(?:\w+:\s*)?.[\u0600-\u06ff])/g;

it('every refusal of the server has its Arabic', () => {
  const missing: string[] = [];
  for (const { path, code } of codeIn('server')) {
    if (NO_REFUSALS.test(path)) continue;
    // What an area writes for the demo stands at its end.
    const [own] = code.split(/\n(?:async )?function demo\(/);
    for (const [, , text] of own.matchAll(SENTENCE))
      if (!ARABIC_BY_ENGLISH.has(text) && !failureIn(text)) missing.push(`${path}: ${text}`);
  }
  expect(missing, 'refusals without an entry in src/design/catalog/failures').toEqual([]);
});

/** What a step of the rules answers in place of the next state. A line of the log has its Arabic right behind it. */
const REFUSED =
  /(?:refuse\(|refused\(state, |return |[?:] )(['"])([A-Z][a-z](?:(?!\1).)* (?:(?!\1).)*\.)\1(?!(?: : '[^']*')?,\s*'[\u0600-\u06ff])/g;

it('every refusal of the table games has its Arabic', () => {
  const rules = codeIn('src/android/arcade').filter(
    ({ path }) => /arcade\/\w+\/\w+\.ts$/.test(path) && !/waterTower[A-Z]|\/(guide|home)\//.test(path),
  );
  const refusals = rules.flatMap(({ code }) => [...code.matchAll(REFUSED)].map(([, , text]) => text));
  expect(refusals).toContain('That column is full.');
  expect(refusals.filter((text) => !ARABIC_BY_ENGLISH.has(text) && !failureIn(text))).toEqual([]);
});
