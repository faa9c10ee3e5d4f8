import { cpSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { brotliCompressSync, constants } from 'node:zlib';
import { buildServer, buildWeb, whenChanged } from '../tools/setup.mjs';

const [SERVED, TESTED] = ['dist/web', 'dist/web.tested'];

/** Brotli's best is a tenth smaller, and all browser tests would wait three seconds for it. */
const QUICKLY = { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } };

/**
 * People's browsers compile all of the first script while they load it. A test's page lives for seconds and calls a
 * part of it: there the same would be a tenth of all that the tests cost.
 */
function compileAsCalled() {
  rmSync(TESTED, { recursive: true, force: true });
  cpSync(SERVED, TESTED, { recursive: true });
  const page = readFileSync(`${TESTED}/index.html`, 'utf8');
  for (const [, script] of page.matchAll(/<script src="(.+?)"/g)) {
    const code = readFileSync(TESTED + script, 'utf8').replace(/^\/\/# allFunctionsCalledOnLoad\n/, '');
    writeFileSync(TESTED + script, code);
    writeFileSync(`${TESTED}${script}.br`, brotliCompressSync(code, QUICKLY));
  }
}

/** Runs before the first test: they drive the app and the server as their sources are now. */
export default function build() {
  buildServer();
  buildWeb();
  whenChanged(`${TESTED}.built`, [`${SERVED}/index.html`, 'tests/build.ts'], compileAsCalled);
  process.env.WEB_DIR = TESTED;
}
