// node tools/packWeb.mjs dist/web: makes the scripts of an exported web app quick to load.
import { readdirSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';

const folder = join(process.argv[2], '_expo/static/js/web');
const names = readdirSync(folder).filter((name) => name.endsWith('.js'));

await Promise.all(
  names.map(async (name) => {
    const file = join(folder, name);
    // Browsers then compile the app beside loading it, not function by function while its first screen is drawn.
    const code = `//# allFunctionsCalledOnLoad\n${await readFile(file, 'utf8')}`;
    await writeFile(file, code);
    // The server hands this out in place of the script. Packed this small it takes seconds, too long for a request.
    await writeFile(`${file}.br`, await promisify(brotliCompress)(code));
  }),
);
