// Turns an export of the web app, which is one script, into what the server hands out.
import { readdirSync, readFileSync, rmSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { LaterScripts } from '@/platform/system/laterScripts.web';
import { type Graph, readBundle } from './bundle';
import { compressed, hashOf } from './compressed';
import { type BundledModule, split } from './split';

const SCRIPTS = '_expo/static/js/web';
/** Brotli's best takes ten times as long for a tenth less: that pays only for what everybody waits for. */
const QUALITY = { first: 11, later: 9 };

/**
 * The browser then compiles the whole script beside loading it, not function by function while the first frame is
 * drawn. For all the screens fetched ahead that would be 0.4 s of work, most of it for screens that nobody opens.
 */
const COMPILED_AT_ONCE = '//# allFunctionsCalledOnLoad\n';

/**
 * Small pictures of nearly every first frame: each that the page has to ask for costs its main thread as much work as a
 * few lines of text, and comes a frame later.
 */
const SEEN_AT_ONCE =
  /\/assets\/assets\/(brand\/HeaderWordmark(Dot)?|glyphs\/(badgeText|plus|search|starFilled)|marks\/idleHeart)\.\w+\.png/g;

/**
 * Over a slow line the first script takes half a minute, in which the page would be blank. A word in place of the dot
 * would hold up every start, by 20 ms for its font.
 */
const COMING =
  '#root:empty{background:radial-gradient(circle,#E62F17 9px,#E62F1700 10px);opacity:0;' +
  'animation:coming 1s 1s infinite alternate}@keyframes coming{to{opacity:1}}';

/** Else each start of a dark look is a white page first, until the script has read which look it is. */
const GROUND =
  "try{document.documentElement.style.background=localStorage.getItem('zemb.ground')??''}catch{}";

/**
 * Where the line drops meanwhile, nothing has come yet that could ask again, and the dot would stay for good. A gateway's
 * own page, while the server starts anew, would stay as well.
 */
const AGAIN =
  "function again(){setTimeout(()=>fetch('/',{cache:'no-store'}).then(({ok})=>ok?location.reload():again(),again),3000)}";

async function writeScript(folder: string, name: string, code: string, quality: number) {
  const file = join(folder, SCRIPTS, `${name}.js`);
  await writeFile(file, code);
  await writeFile(`${file}.br`, await compressed(code, quality));
}

async function pack(folder: string, graphFile: string) {
  const graph: Graph = JSON.parse(readFileSync(graphFile, 'utf8'));
  const [exported] = readdirSync(join(folder, SCRIPTS));
  const bundleFile = join(folder, SCRIPTS, exported);
  const { runtime, modules, entries, start } = readBundle(readFileSync(bundleFile, 'utf8'), graph);
  rmSync(bundleFile);

  const { first, parts, doors } = split(modules, entries);
  const withPictures = (code: string) =>
    code.replace(
      SEEN_AT_ONCE,
      (file) => `data:image/png;base64,${readFileSync(join(folder, file), 'base64')}`,
    );
  const codeOf = (ids: number[]) => ids.map((id) => modules.get(id)!.code).join('');
  const names = parts.map((ids) => hashOf(codeOf(ids)));
  const later: LaterScripts = { folder: `/${SCRIPTS}`, names, doors: Object.fromEntries(doors), arrived: {} };
  // The list stands apart, so that browsers keep the large script over a release that changes only other screens.
  const firstScripts = Object.entries({
    later: `globalThis.laterScripts=${JSON.stringify(later)};`,
    main: runtime + withPictures(codeOf(first)) + start,
  }).map(([name, code]) => ({ name: `${name}-${hashOf(code)}`, code: COMPILED_AT_ONCE + code }));

  await Promise.all([
    ...firstScripts.map(({ name, code }) => writeScript(folder, name, code, QUALITY.first)),
    ...[...new Map(names.map((name, index) => [name, parts[index]]))].map(([name, ids]) =>
      writeScript(folder, name, `laterScripts.arrived["${name}"]=(()=>{\n${codeOf(ids)}});`, QUALITY.later),
    ),
  ]);

  const page = join(folder, 'index.html');
  const tags = firstScripts.map(
    ({ name }) => `<script src="/${SCRIPTS}/${name}.js" defer onerror="again()"></script>`,
  );
  await writeFile(
    page,
    readFileSync(page, 'utf8')
      .replace(/<script src=.*?<\/script>/, tags.join(''))
      .replace('</head>', `<style>${COMING}</style><script>${GROUND};${AGAIN}</script></head>`),
  );
  await writeFile(join(folder, '../web.first.txt'), whatComesFirst(first, modules, graph));
}

/** For whoever wonders what the first script holds: each module's size, and who imports it. */
function whatComesFirst(first: number[], modules: Map<number, BundledModule>, graph: Graph): string {
  const lines = first.map((id) => {
    const importer = first.find((other) => graph[other].needs.includes(id));
    return `${modules.get(id)!.code.length}\t${graph[id].path}\t${graph[importer ?? id].path}\n`;
  });
  return lines.join('');
}

await pack(process.argv[2], process.argv[3]);
