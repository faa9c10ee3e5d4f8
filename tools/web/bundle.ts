import type { BundledModule } from './split';

/** What metro.config.cjs notes of each module. */
export type Graph = Record<number, { path: string; needs: number[]; opens: number[] }>;

/** A bundle is the runtime, then a `__d(factory, id, dependencies)` for each module, then a `__r(id)` for each entry. */
export function readBundle(bundle: string, graph: Graph) {
  const startsAt = bundle.search(/^__r\(\d+\);/m);
  const start = bundle.slice(startsAt);
  const [runtime, ...definitions] = bundle.slice(0, startsAt).split(/^(?=__d\(function\()/m);
  const modules = new Map<number, BundledModule>();
  for (const definition of definitions) {
    const tail = /\},(\d+),(\[[\d,nul]*\]|\{[^{}]*(?:\{[^{}]*\})?\})\);\s*$/.exec(definition);
    if (!tail) throw new Error(`Metro's modules have another form now: …${definition.slice(-120)}`);
    const id = Number(tail[1]);
    const { needs, opens } = graph[id];
    // For an `import()`, Metro's runtime hands the loader what stands under `paths`.
    const paths = Object.fromEntries(opens.map((door) => [door, door]));
    const dependencies = opens.length > 0 ? JSON.stringify({ ...JSON.parse(tail[2]), paths }) : tail[2];
    modules.set(id, { code: `${definition.slice(0, tail.index)}},${id},${dependencies});\n`, needs, opens });
  }
  const entries = [...start.matchAll(/^__r\((\d+)\)/gm)].map(([, id]) => Number(id));
  return { runtime, modules, entries, start };
}
