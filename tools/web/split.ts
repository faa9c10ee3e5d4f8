// Cuts the web app into the first script and what each `import()` adds to it. Expo's own splitting puts whatever two
// lazy screens share into the first download, which would then grow with every feature.

export interface BundledModule {
  code: string;
  /** The modules that it imports outright, and those that it fetches by `import()`. */
  needs: number[];
  opens: number[];
}

export interface Split {
  first: number[];
  /** Groups of modules, each a file of its own. */
  parts: number[][];
  /** For each module that `import()` names: the parts that must be there before it runs. */
  doors: Map<number, number[]>;
}

/** Shared code below this many characters is not worth a request: it is repeated for each door that needs it. */
const SMALLEST_PART = 4000;

export function reach(modules: Map<number, BundledModule>, roots: number[], held: Set<number>): Set<number> {
  const found = new Set(roots.filter((id) => !held.has(id)));
  for (const id of found) {
    for (const needed of modules.get(id)!.needs) if (!held.has(needed)) found.add(needed);
  }
  return found;
}

/** Modules that the same doors need travel together, so a door fetches nothing that it does not use. */
export function split(modules: Map<number, BundledModule>, entries: number[]): Split {
  const first = reach(modules, entries, new Set());
  const opened = new Set([...modules.values()].flatMap(({ opens }) => opens).filter((id) => !first.has(id)));

  const users = new Map<number, number[]>();
  for (const door of opened) {
    for (const id of reach(modules, [door], first)) users.set(id, [...(users.get(id) ?? []), door]);
  }
  const groups = new Map<string, { doors: number[]; ids: number[] }>();
  for (const [id, doors] of users) {
    const group = groups.get(doors.join()) ?? { doors, ids: [] };
    group.ids.push(id);
    groups.set(doors.join(), group);
  }

  const parts: number[][] = [];
  const doors = new Map([...opened].map((door) => [door, [] as number[]]));
  const own = new Map([...opened].map((door) => [door, [] as number[]]));
  const add = (ids: number[], to: number[]) => {
    for (const door of to) doors.get(door)!.push(parts.length);
    parts.push(ids);
  };
  for (const group of groups.values()) {
    const size = group.ids.reduce((sum, id) => sum + modules.get(id)!.code.length, 0);
    if (group.doors.length > 1 && size >= SMALLEST_PART) add(group.ids, group.doors);
    else for (const door of group.doors) own.get(door)!.push(...group.ids);
  }
  for (const [door, ids] of own) if (ids.length > 0) add(ids, [door]);
  return { first: [...first], parts, doors };
}
