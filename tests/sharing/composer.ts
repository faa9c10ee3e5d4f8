// The composer as a person uses it, for the tests of everything that opens it.
import sharp from 'sharp';
import type { Post } from '@/timeline/post';
import { button, expect, glimpse, type Page } from '../app';

export const caption = (page: Page) => page.getByLabel('Caption', { exact: true });

/** Opens the composer from the timeline, by a tile of the create button's fan. */
export async function compose(page: Page, tile: string) {
  await button(page, 'Create a post').click();
  await button(page, tile).click();
  await expect(caption(page)).toBeVisible();
}

export async function fromMenu(page: Page, name: string) {
  await button(page, 'More composer tools').click();
  await page.getByRole('menuitem', { name }).click();
}

export async function addPart(page: Page, kind: string) {
  await button(page, 'Add post to thread').click();
  await page.getByRole('menuitem', { name: kind }).click();
}

/** Only then does an Inner Circle take posts. */
export async function starFriend({ request }: Page) {
  const { friends } = await (await request.get('/api/mobile/friends')).json();
  await request.post('/api/mobile/friends', { data: { action: 'star', userId: friends[0].id } });
}

export type Picked = string | { name: string; mimeType: string; buffer: Buffer };

/** Hands the tile of photos these files. */
export async function pickFiles(page: Page, ...picked: Picked[]) {
  await button(page, /^Add a photo|^Photo options/).click();
  const choosing = page.waitForEvent('filechooser');
  await button(page, /^Choose (photos|from)/).click();
  await (await choosing).setFiles(picked as string[]);
}

export const demoPhoto = (name: string) => `server/demo/pictures/posts/${name}.webp`;

/** 800 by 400: red on the left, blue on the right. */
export async function twoColours(): Promise<Picked> {
  const half = (background: string) => ({
    create: { width: 400, height: 400, channels: 3 as const, background },
  });
  const buffer = await sharp(half('red')).extend({ right: 400, background: 'blue' }).png().toBuffer();
  return { name: 'flag.png', mimeType: 'image/png', buffer };
}

export const share = (page: Page) => button(page, 'Share moment').click();

export async function shareAndWait(page: Page) {
  await glimpse(page, 'was shared', () => share(page));
  await expect(caption(page)).toBeHidden();
}

export const feedOf = async (page: Page): Promise<Post[]> =>
  (await (await page.request.get('/api/mobile/feed')).json()).posts;

export const cutConnection = (page: Page) =>
  page.route('**/api/**', (route) => route.abort('internetdisconnected'));
export const mendConnection = (page: Page) => page.unroute('**/api/**');
