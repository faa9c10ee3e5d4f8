import { idle } from './idle';

/** The scripts that are not part of the first download, as tools/web/pack.ts lists them. */
export interface LaterScripts {
  folder: string;
  names: string[];
  /** For each module that an `import()` names, the scripts that it needs, as places in `names`. */
  doors: Record<number, number[]>;
  /** By name, what defines the modules of a script that has been fetched. */
  arrived: Record<string, () => void>;
}

const page = globalThis as unknown as {
  laterScripts?: LaterScripts;
  __loadBundleAsync(what: unknown): Promise<void>;
};

/** Whether nobody waits for what is asked for right now. */
let isUnasked = false;

/**
 * Lets an `import()` fetch several scripts, where Metro knows only one, and renews a page that is too old to get them.
 * Under `npm run dev` there is no list.
 */
export function fetchLaterScriptsOnDemand(): void {
  if (!page.laterScripts) return;
  const { folder, names, doors, arrived } = page.laterScripts;
  const fetchOnce = page.__loadBundleAsync;
  /** A café's page in place of a script counts as fetched, for this loader and for the browser: only another address is asked for. */
  async function fetchScript(name: string) {
    const address = `${folder}/${name}.js`;
    await fetchOnce(address);
    if (!arrived[name]) await fetchOnce(`${address}?${Date.now()}`);
    if (!arrived[name]) throw new Error(`${address} is no script of ours.`);
  }
  page.__loadBundleAsync = async (door: number) => {
    const isAwaited = !isUnasked;
    const needed = (doors[door] ?? []).map((place) => names[place]);
    await Promise.all(needed.map(fetchScript)).catch((cause) => {
      if (isAwaited) void renewOldPage();
      // As a call says it that finds no connection: Metro's own words name the script, and readers would see them.
      throw new TypeError('Failed to fetch', { cause });
    });
    // All at once or none: a module that is run before one of its imports has arrived stays broken for good.
    for (const name of needed) arrived[name]();
  };
}

/**
 * The server keeps the scripts of one earlier version: a page that is older begins anew, at the address where it is. But not
 * for a page that is none of ours, such as a café's.
 */
async function renewOldPage(): Promise<void> {
  const own = document.querySelector('script[src*="/later-"]')?.getAttribute('src');
  const served = await fetch('/', { cache: 'no-store' }).catch(() => null);
  const newest = served?.ok ? await served.text() : '';
  if (own && newest.includes('/later-') && !newest.includes(own)) location.reload();
}

/** For an `import()` that nobody waits for: an old page is not taken from under its reader for it. */
export function unasked<Module>(load: () => Promise<Module>): Promise<Module> {
  isUnasked = true;
  try {
    // The loader is called before this returns.
    return load();
  } finally {
    isUnasked = false;
  }
}

/** Fetches screens before they are opened, one after another, whenever the page has nothing else to do. */
export async function fetchAhead(screens: (() => Promise<unknown>)[]): Promise<void> {
  for (const load of screens) {
    await idle();
    // One that fails is fetched when it opens.
    await unasked(load).catch(() => {});
  }
}
