// Every screen on the smallest phone with the largest text: it has words, none of them is cut off by the window's
// edge, nothing is logged, and axe finds nothing serious.
import { createRequire } from 'node:module';
import type { AxeResults } from 'axe-core';
import { TEXT_SIZE_MAX } from '@/design/appearanceStore';
import { callsOf, expect, goTo, type Page, test } from '../app';
import { SCREENS } from './screens';

/** The first begins anew at each address, the second goes from screen to screen. */
const VISITORS = [
  { who: 'somebody with the demo data', username: 'layla_n', open: load, locale: 'en', dark: false },
  { who: 'somebody without a friend', username: 'just_arrived', open: visit, locale: 'ar', dark: true },
] as const;

test.use({ viewport: { width: 320, height: 640 } });

async function load(page: Page, address: string) {
  await page.goto(address, { waitUntil: 'networkidle' });
}

async function visit(page: Page, address: string, callsEnd: () => Promise<void>) {
  if (page.url() === 'about:blank') return load(page, address);
  const app = page.locator('#root');
  const before = await app.innerText();
  await goTo(page, address);
  await expect(app, address).not.toHaveText(before, { useInnerText: true });
  // `networkidle` speaks of the page's load alone.
  await callsEnd();
}

/** The texts that reach over the window's edge, unless they lie in a row that scrolls sideways. */
const cutOff = (page: Page) =>
  page.evaluate(() => {
    const scrolls = (view: Element | null): boolean =>
      !!view && (/auto|scroll/.test(getComputedStyle(view).overflowX) || scrolls(view.parentElement));
    return [...document.querySelectorAll<HTMLElement>('div[dir]')]
      .filter((text) => {
        const { left, right, width } = text.getBoundingClientRect();
        const isShown =
          text.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
          !text.closest('[aria-hidden=true]');
        const isCut = (left < -1 && right > 0) || (right > innerWidth + 1 && left < innerWidth);
        return width > 0 && isShown && isCut && !scrolls(text);
      })
      .map(({ textContent }) => `cut off: ${textContent.slice(0, 40)}`);
  });

const NOT_OURS = [
  // The colours are those of the published look.
  'color-contrast',
  // On a phone a row is announced by one short name, not by all that it shows.
  'label-content-name-mismatch',
  // Browsers let the keyboard into a scrolling view by themselves.
  'scrollable-region-focusable',
];

async function barriers(page: Page) {
  const rules = Object.fromEntries(NOT_OURS.map((id) => [id, { enabled: false }]));
  const { violations }: AxeResults = await page.evaluate(
    `axe.run(${JSON.stringify({ resultTypes: ['violations'], rules })})`,
  );
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(
      ({ id, nodes }) =>
        `${id} ×${nodes.length}: ${nodes[0].html.replace(/ (class|style)="[^"]*"/g, '').slice(0, 200)}`,
    );
}

for (const { who, username, open, ...look } of VISITORS) {
  for (const [area, addresses] of Object.entries(SCREENS)) {
    test(`${area}, for ${who}`, async ({ server, openAs, page }) => {
      await server.demo();
      await server.people({ username: 'just_arrived' });
      await page.addInitScript({ path: createRequire(import.meta.url).resolve('axe-core/axe.min.js') });
      await page.addInitScript((size) => {
        if (location.protocol === 'about:') return;
        localStorage.setItem('zemb.textSize', size);
        for (const seen of ['welcome.v1', 'gameIntro.v1.baloot', 'gameIntro.v1.sudoku'])
          localStorage.setItem(`zemb.arcade.${seen}`, '1');
      }, String(TEXT_SIZE_MAX));
      await openAs(username, 'about:blank', { ...look, messages: true });
      const callsEnd = callsOf(page);
      for (const address of addresses) {
        await open(page, address, callsEnd);
        await expect(page.locator('#root'), address).toContainText(/\p{L}{2}/u);
        // A title that shrinks to its place is too long for a moment. The other screens are looked at all the same.
        const faults = async () => [...(await cutOff(page)), ...(await barriers(page))];
        await expect.configure({ soft: true }).poll(faults, address).toEqual([]);
      }
    });
  }
}
