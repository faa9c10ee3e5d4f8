import { createHash } from 'node:crypto';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants } from 'node:zlib';

export const hashOf = (text: string) => createHash('sha1').update(text).digest('hex').slice(0, 12);

/** Other checkouts read this folder too, and must never find half a file. */
async function keep(folder: string, name: string, bytes: Buffer) {
  const unfinished = join(folder, `${name}.${process.pid}`);
  await mkdir(folder, { recursive: true });
  await writeFile(unfinished, bytes);
  await rename(unfinished, join(folder, name));
}

export async function compressed(code: string, quality: number): Promise<Buffer> {
  const folder = join(tmpdir(), 'zemb-brotli');
  const name = `${hashOf(code)}-${quality}`;
  const held = await readFile(join(folder, name)).catch(() => null);
  if (held) return held;
  const bytes = await promisify(brotliCompress)(code, {
    params: { [constants.BROTLI_PARAM_QUALITY]: quality },
  });
  // It only saves time, and the folder may belong to another user of this computer.
  await keep(folder, name, bytes).catch(() => {});
  return bytes;
}
