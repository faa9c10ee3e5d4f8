import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, it } from 'vitest';
import { failures } from './failures';

it('every failure of the catalogue is still said in these very words', () => {
  const root = fileURLToPath(new URL('../../..', import.meta.url));
  const code = ['src', 'server']
    .flatMap((folder) =>
      readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' }).map((name) =>
        join(folder, name),
      ),
    )
    .filter((path) => /(?<!\.test)\.tsx?$/.test(path) && !/design.catalog/.test(path))
    .map((path) => readFileSync(join(root, path), 'utf8'))
    .join('');
  const unsaid = failures
    .map(([english]) => english)
    .filter((text) => !code.includes(`'${text}'`) && !code.includes(`"${text}"`));
  expect(unsaid).toEqual([]);
}, 60_000);
