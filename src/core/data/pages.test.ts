/*
 * Tests `createPages` and `listed` directly, without rendering the hook. The first test plays
 * random changes, page requests and late or failing answers against a simulated server, then lets
 * everything come in and compares the list with the server's. All chance comes from the seed, so a
 * failing run can be repeated by its number. The second test walks one fixed path through failure,
 * retry, a new first page and a reset, and checks which pages were asked for.
 */
import { expect, test } from 'vitest';
import { type Random, randomInt, seeded } from '../random';
import { createPages, listed } from './pages';

const PAGE = 4;

interface Item {
  id: number;
  corrections: number;
}
const keyOf = ({ id }: Item) => id;

/** A list that others change, on a server whose answers come late, in any order, and sometimes not at all. */
function busyServer(random: Random) {
  const items: Item[] = [];
  const awaited: ((breaks: boolean) => void)[] = [];
  let made = 0;
  const someItem = () => randomInt(items.length, random);
  // A cursor is the id of the last item sent, and only smaller ids follow it. With ids 12 to 1,
  // cursor 9 gives 8, 7, 6, 5 and `next` 5; cursor 5 gives 4 to 1 and null.
  const answerTo = (cursor: number) => {
    const rest = items.filter(({ id }) => id < cursor);
    return { items: rest.slice(0, PAGE), next: rest.length > PAGE ? rest[PAGE - 1].id : null };
  };
  return {
    items,
    awaited,
    add: () => items.unshift({ id: ++made, corrections: 0 }),
    remove: () => items.splice(someItem(), 1),
    correct() {
      const place = someItem();
      const [item] = items.slice(place);
      // Puts a new object in place, since pages already handed out hold the old one and must not
      // change with it.
      if (item) items[place] = { ...item, corrections: item.corrections + 1 };
    },
    ask(cursor: number): Promise<ReturnType<typeof answerTo>> {
      // About half the answers are fixed when asked for, the others only on arrival, so a page may
      // or may not know of changes made in between.
      const early = random() < 0.5 && answerTo(cursor);
      return new Promise((resolve, reject) =>
        awaited.push((breaks) =>
          breaks ? reject(new Error('No connection')) : resolve(early || answerTo(cursor)),
        ),
      );
    },
    async answer(breaks = false) {
      awaited.splice(randomInt(awaited.length, random), 1)[0]?.(breaks);
      await new Promise(setImmediate);
    },
  };
}

test('whatever others do while pages come and go, a list ends as the server has it', async () => {
  for (let seed = 1; seed <= 200; seed++) {
    const random = seeded(seed);
    const server = busyServer(random);
    const pages = createPages(server.ask);
    let first: Awaited<ReturnType<typeof server.ask>> = { items: [], next: null };
    let refreshes = 0;
    const shown = () => listed(first, pages.store.get().read, keyOf);
    async function refresh() {
      const refresh = ++refreshes;
      const page = await server.ask(Number.POSITIVE_INFINITY).catch(() => null);
      if (!page || refresh !== refreshes) return;
      first = page;
      pages.follow(page);
    }
    for (let item = 0; item < 3 * PAGE; item++) server.add();
    const deeds = [server.add, server.add, server.remove, server.correct, refresh, pages.more, pages.more];
    for (let step = 0; step < 60; step++) {
      if (random() < 0.5) await server.answer(random() < 0.1);
      else void deeds[randomInt(deeds.length, random)]();
      const ids = shown().map(keyOf);
      // Ids only grow and new items go on top, so even an outdated list must fall strictly,
      // without duplicates.
      expect(ids, `seed ${seed}`).toEqual([...new Set(ids)].sort((one, other) => other - one));
    }
    // Some of what is under way never comes, also once the newest first page is there.
    const underWay = server.awaited.splice(0);
    void refresh();
    await server.answer();
    for (const end of underWay) end(random() < 0.5);
    do await server.answer();
    while (server.awaited.length);
    // Where the last page read is not the list's end, only as many items as are shown can be
    // compared.
    const isWhole = (pages.store.get().read.at(-1) ?? first).next === null;
    const end = isWhole ? server.items.length : shown().length;
    expect(shown(), `seed ${seed}`).toEqual(server.items.slice(0, end));
  }
});

test('a failure loses nothing, and a new first page leaves the reader as far down as before', async () => {
  const asked: number[] = [];
  const pages = createPages(async (number: number) => {
    asked.push(number);
    if (asked.length === 2) throw new Error('No connection');
    return { items: [`page ${number}`], next: number + 1 };
  });
  const first = { items: ['first'], next: 1 };
  pages.follow(first);
  await Promise.all([pages.more(), pages.more()]);
  await pages.more();
  expect(pages.store.get()).toMatchObject({ loading: false, error: 'No connection' });
  expect(listed(first, pages.store.get().read, String)).toEqual(['first', 'page 1']);
  await pages.more();
  const newer = { items: ['new', 'first'], next: 1 };
  pages.follow(newer);
  // The pages asked for anew have not come yet. `listed` finds "first", the new page's last item,
  // among the earlier ones and goes on behind it.
  expect(listed(newer, pages.store.get().read, String)).toEqual(['new', 'first', 'page 1', 'page 2']);
  const late = pages.more();
  pages.reset();
  await late;
  expect(pages.store.get()).toEqual({ read: [], loading: false, error: null });
  await pages.more();
  // Page 1, page 2 failing and repeated, page 1 anew until the reset ends that reading, and page 1
  // for the last `more`.
  expect(asked).toEqual([1, 2, 2, 1, 1]);
  expect(listed(newer, pages.store.get().read, String)).toEqual(['new', 'first', 'page 1']);
});
