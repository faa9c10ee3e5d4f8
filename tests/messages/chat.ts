// What the browser tests of a chat do over and over.
import type { Line } from '../../server/messages/demo/script';
import { button, expect, onNextSend, type Page } from '../app';
import type { Server } from '../server';
import { shownAs } from '../texts';

export const PHOTO = 'server/demo/pictures/posts/sea.webp';
export const DUNES = 'server/demo/pictures/posts/dunes.webp';
/**
 * A star matches within one path segment, so this catches sends in whichever conversation is open.
 */
export const SENDS = '**/api/mobile/messages/*/messages';
export const FILES = '**/api/mobile/messages/*/files';
export const DEVICE = { messages: true };
export const people = ['noura', 'omar', 'maya'].map((username) => ({ username }));

export const field = (page: Page) => page.getByRole('textbox', { name: shownAs('Message') });
/** The list keeps its rows in no order in the page. */
export const row = (page: Page, text: string | RegExp) => page.getByRole('article').filter({ hasText: text });

export const tapAgain = (page: Page, summary: string) =>
  button(page, `Not sent. Tap to try again: ${summary}`);

export async function write(page: Page, text: string) {
  await field(page).fill(text);
  await button(page, 'Send').click();
}

export async function attach(page: Page, entry: string) {
  await button(page, 'Attach').click();
  await page.getByRole('menuitem', { name: entry, exact: true }).click();
}

export async function attachPhotos(page: Page, ...photos: string[]) {
  // The wait begins before the menu is tapped and is awaited only afterwards. Begun later, it
  // could miss a chooser that had already opened.
  const choosing = page.waitForEvent('filechooser');
  await attach(page, 'Photo');
  await (await choosing).setFiles(photos);
  // The count shows that the photos have been taken in, so the caller may send at once. It holds
  // only if no photo was attached before.
  await expect(button(page, 'Remove photo')).toHaveCount(photos.length);
}

export async function choose(page: Page, text: string, entry: string) {
  await page.getByRole('article').getByText(text, { exact: true }).first().click({ button: 'right' });
  await button(page.getByRole('dialog'), entry).click();
}

export async function fromMenu(page: Page, entry: string) {
  await button(page, 'More').click();
  await button(page, entry).click();
}

export async function chatOf(server: Server, members: string[], lines: Line[] = []) {
  return `/chat/${await server.conversation({ members, lines })}`;
}

/** What Omar has written to Noura. */
export async function chatFromOmar(server: Server, ...texts: string[]) {
  await server.people(...people);
  const lines = texts.map((body) => ({ by: 'omar', body }));
  return chatOf(server, ['omar', 'noura'], lines);
}

/** Holds the next send back; the answer cuts it off, or lets it go on. */
export async function holdNext(page: Page, address: string) {
  // Until a send is caught these do nothing, so a caller awaits running before it calls cut or
  // goOn.
  let cut = () => {};
  let goOn = () => {};
  let begun = () => {};
  const running = new Promise<void>((resolve) => {
    begun = resolve;
  });
  await onNextSend(page, address, (call) => {
    begun();
    // The handler stays pending until one of the two is called. Either outcome settles it, also an
    // error because the request is already gone, as after a reload.
    return new Promise((resolve) => {
      cut = () => void call.abort().then(resolve, resolve);
      goOn = () => void call.continue().then(resolve, resolve);
    });
  });
  // The wrappers look the variables up when they are called. Returning cut itself would hand out
  // the empty function from above.
  return { running, cut: () => cut(), goOn: () => goOn() };
}
