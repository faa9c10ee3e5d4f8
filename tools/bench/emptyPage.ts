// What an opening costs before any of the app runs: a page of the same packages that shows one line.
import { mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { type Graph, readBundle } from '../web/bundle';
import { reach } from '../web/split';

const FIRST_SCRIPT = /\/_expo\/static\/js\/web\/main-\w+\.js/;

/** In the place of the app's list of routes: one, and its screen. */
const ROUTES = `__d(function(global,require,_i,_a,_module,exports,needs){
  const { createElement } = require(needs[0]);
  const Text = require(needs[1]).default;
  const Line = () => createElement(Text, { role: 'article' }, 'An empty page');
  exports.ctx = Object.assign(() => ({ default: Line }), { keys: () => ['./index.tsx'] });
}`;

/** Cut out of the built app, so it is bundled as that is. Answers the folder to serve it from. */
export function emptyPage(webDir: string): string {
  const graph: Graph = JSON.parse(readFileSync(join(webDir, '../web.graph.json'), 'utf8'));
  const idOf = (path: string) => Number(Object.keys(graph).find((id) => graph[+id].path.endsWith(path)));
  const page = readFileSync(join(webDir, 'index.html'), 'utf8');
  const [address] = FIRST_SCRIPT.exec(page)!;
  const { runtime, modules, entries } = readBundle(readFileSync(join(webDir, address), 'utf8'), graph);

  const routes = idOf('core/shell/fetchedRoutes.tsx');
  const needs = [idOf('node_modules/react/index.js'), idOf('react-native-web/dist/exports/Text/index.js')];
  modules.set(routes, { code: `${ROUTES},${routes},[${needs}]);\n`, needs, opens: [] });
  const starts = [...entries.slice(0, -1), idOf('expo-router/entry.js')];
  const code = [...reach(modules, starts, new Set())].map((id) => modules.get(id)!.code);

  const folder = mkdtempSync(join(tmpdir(), 'zemb-empty-'));
  mkdirSync(join(folder, dirname(address)), { recursive: true });
  writeFileSync(join(folder, address), [runtime, ...code, ...starts.map((id) => `__r(${id});\n`)].join(''));
  writeFileSync(join(folder, 'index.html'), page.replace(/<script src="[^"]*later-.*?<\/script>/, ''));
  return folder;
}
