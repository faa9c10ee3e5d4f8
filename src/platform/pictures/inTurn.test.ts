/*
 * Checks the order in which photos are asked for, with event targets that log each `src` they are
 * given. A test draws photos, reads the log through `news`, and has photos hear `load` to free
 * places. The sets of loading and seen addresses outlive a test, so loads must be ended before the
 * next one begins.
 */
import { expect, test, vi } from 'vitest';
import { loadInTurn } from './inTurn.web';
import { retryPictures } from './missing';

/** What the browser is asked for, in that order. */
const asked: string[] = [];

vi.stubGlobal('innerWidth', 360);
vi.stubGlobal('innerHeight', 640);

function draw(address: string, top = 0) {
  const box = { top, bottom: top + 300, left: 0, right: 300, width: 300 };
  const image = Object.assign(new EventTarget(), {
    removeAttribute() {},
    style: {},
    getBoundingClientRect: () => box,
  });
  let shown = '';
  Object.defineProperty(image, 'src', {
    get: () => shown,
    set(src: string) {
      shown = src;
      asked.push(src);
    },
  });
  const load = (from: string) => loadInTurn(image as unknown as HTMLImageElement, from);
  return {
    image,
    load,
    leave: load(address),
    hears: (event: 'load' | 'error') => image.dispatchEvent(new Event(event)),
  };
}

/** What was asked for since the last call. */
async function news() {
  // The plan is a microtask queued before this one, so it has run by the time the log is read.
  await null;
  return asked.splice(0).join(' ');
}

test('what is in sight comes first, in whichever order it was drawn', async () => {
  // On a screen 640 high these lie 560, 60, 0 and 0 outside it.
  const drawn = [1200, 700, 0, 400].map((top) => draw(`${top}`, top));
  expect(await news()).toBe('0 400');
  drawn.push(draw('newest', 100));
  for (const { hears } of drawn.slice(2, 4)) hears('load');
  expect(await news()).toBe('newest 700');
  for (const { hears } of drawn.slice(1)) hears('load');
  expect(await news()).toBe('1200');
  drawn[0].hears('load');
});

test('a photo that is there stays in sight while its renewed address waits for its turn', async () => {
  const photo = draw('old');
  await news();
  photo.hears('load');
  const others = [draw('x'), draw('y')];
  // `old` has loaded, so its `src` stays, and that keeps the photo from being hidden.
  photo.leave();
  photo.load('new');
  const coming = draw('z');
  expect(await news()).toBe('x y');
  expect([photo, coming].map(({ image }) => image.style)).toMatchObject([
    { visibility: '' },
    { visibility: 'hidden' },
  ]);
  for (const { hears } of others) hears('load');
  expect(await news()).toBe('new z');
  for (const { hears } of [photo, coming]) hears('load');
});

test('photos come two at a time, each at once wherever it stands, and those that hang hold up no others', async () => {
  const [first, , third] = [...'abcde'].map((address) => draw(address));
  expect(await news()).toBe('a b');
  // As the post of each is opened over the timeline.
  for (const address of 'bc') draw(address);
  // `b` is on its way, so its second image begins at once; that of `c` joins the one waiting.
  expect(await news()).toBe('b');
  first.hears('load');
  expect(await news()).toBe('c c');
  third.leave();
  expect(await news()).toBe('d');
  // `b` and `d` are still loading: forgetting them makes room for `e`.
  retryPictures();
  expect(await news()).toBe('e');
  // `a` has been seen and needs no place, `f` leaves before the plan runs, and `h` waits behind
  // `e` and `g`.
  draw('a');
  draw('f').leave();
  for (const address of 'gh') draw(address);
  expect(await news()).toBe('a g');
});
