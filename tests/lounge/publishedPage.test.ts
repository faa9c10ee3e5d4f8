/*
 * Publishes pages made of blocks through the test server and checks what a reader can do with
 * them. Each test builds a publication, hands it to the server and then opens or reloads the page.
 * The blocks are shared by all the tests, and so is a revision that grows with every publication.
 * The form gets the closest look: when it may be sent, what survives a failed sending, a reload or
 * a change of the page around it.
 */
import type { PageBlock, RemotePage } from '@/design/publication/pages';
import { DEFAULT_REMOTE_CONFIG } from '@/design/publication/schema';
import { comeBack, expect, onNextSend, signIn, test } from '../app';

/**
 * Lives outside the tests, so that it goes on rising from one to the next and no two publications
 * of a run share a number.
 */
let revision = 0;

/**
 * Replaces the whole list of pages. Called with none, it withdraws whatever was published before.
 */
function publicationOf(...pages: RemotePage[]) {
  revision += 1;
  return { ...DEFAULT_REMOTE_CONFIG, revision, ios: { ...DEFAULT_REMOTE_CONFIG.ios, pages } };
}

/**
 * Two values are awkward on purpose. Every plain object inherits something called `constructor`,
 * so a careless lookup of that answer finds a function where nothing was typed. The value ' fri '
 * has spaces around it, which must not keep the choice from being recognised.
 */
const blocks: PageBlock[] = [
  { type: 'heading', text: 'A word to all' },
  { type: 'button', label: 'To the games', link: '/arcade' },
  { type: 'link_row', title: 'Friends', subtitle: 'all of them', link: '/friends' },
  {
    type: 'form',
    id: 'evening',
    submitLabel: 'Count me in',
    doneMessage: 'See you there.',
    fields: [
      { key: 'constructor', label: 'Who comes?', kind: 'text', required: true },
      {
        key: 'day',
        label: 'Day',
        kind: 'choice',
        required: true,
        options: [{ value: ' fri ', label: 'Friday' }],
      },
    ],
  },
];

test('a published page leads on, says where it cannot, and takes answers', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  await server.people({ username: 'noura' });
  await server.door('publication', publicationOf({ slug: 'evening', title: 'Game evening', blocks }));
  await signIn(page, 'noura');
  await page.goto('/page/evening');
  await expect(page.getByRole('heading', { name: 'Game evening' })).toBeVisible();

  await page.getByRole('button', { name: 'To the games' }).click();
  // The link has the form of a proper path, yet the reader stays on the page and is told so.
  await expect(page.getByText('This destination is not available in this version.')).toBeVisible();

  const send = page.getByRole('button', { name: 'Count me in' });
  // Spaces alone do not answer a required question. Friday is chosen as well, so the blank name is
  // the only thing left that can keep the button disabled.
  await page.getByLabel('Who comes?').fill('   ');
  const friday = page.getByRole('button', { name: 'Friday' });
  await friday.click();
  await expect(friday).toHaveAttribute('aria-pressed', 'true');
  await expect(send).toBeDisabled();
  await page.getByLabel('Who comes?').fill('Noura');
  // Only the next sending is cut off. The same button succeeds later without any change to the
  // form.
  await onNextSend(page, '**/api/mobile/page-forms', (call) => call.abort('internetdisconnected'));
  await send.click();
  await expect(page.getByText("Couldn't reach Zemb")).toBeVisible();
  // What failed to go out is still there when the page is opened anew.
  await page.reload();
  await expect(friday).toHaveAttribute('aria-pressed', 'true');
  // A keyboard leaves no more of a phone's screen.
  await page.setViewportSize({ width: 360, height: 360 });
  await send.click();
  await expect(page.getByText('See you there.')).toBeInViewport({ ratio: 1 });
  // The name was typed before the failure and the reload, and sending does not clear it.
  await expect(page.getByLabel('Who comes?')).toHaveValue('Noura');

  // A row's title and subtitle are read as one name, joined by a dot.
  await page.getByRole('button', { name: 'Friends · all of them' }).click();
  await expect(page).toHaveURL('/friends');
});

test('what was typed in a form outlasts a change of its page', async ({ server, openAs }) => {
  await server.people({ username: 'noura' });
  const evening = { slug: 'evening', title: 'Game evening', blocks };
  await server.door('publication', publicationOf(evening));
  const page = await openAs('noura', '/page/evening');
  const who = page.getByLabel('Who comes?');
  await who.fill('Noura, with five friends');
  const added: PageBlock = { type: 'text', text: 'Bring tea.' };
  // The new text goes in front, so the form moves from the fourth place to the fifth. What was
  // typed must therefore not hang on the place of its block.
  await server.door('publication', publicationOf({ ...evening, blocks: [added, ...blocks] }));
  // The app asks for a newer one every half a minute at most.
  await page.clock.setSystemTime(Date.now() + 60_000);
  // The first question may still be on its way, and then a return asks none.
  await expect(async () => {
    await comeBack(page);
    await expect(page.getByText('Bring tea.')).toBeVisible({ timeout: 2000 });
  }).toPass();
  await expect(who).toHaveValue('Noura, with five friends');
});

test('a page behind a feature, or withdrawn, is not shown', async ({ page, server }) => {
  await server.people({ username: 'noura' });
  // Published but tied to a feature that is off, the page gives the same message as one that does
  // not exist.
  const hidden = { slug: 'trial', title: 'Trial', requiresFeature: 'trial', blocks };
  await server.door('publication', publicationOf(hidden));
  await signIn(page, 'noura');
  await page.goto('/page/trial');
  const gone = page.getByText('This page is no longer available.');
  await expect(gone).toBeVisible();

  // The publication stays as it was; switching the feature on is enough after a reload.
  await server.door('features', { name: 'trial', enabled: true });
  await page.reload();
  await expect(page.getByRole('heading', { name: 'A word to all' })).toBeVisible();

  // The feature is still on, so the page can now be missing only because it was withdrawn.
  await server.door('publication', publicationOf());
  await page.reload();
  await expect(gone).toBeVisible();
});
