/*
 * Follows a notification from the switch in the settings to the screen that a tap on it opens. The
 * browser's own Notification is replaced where a test needs one that refuses to show anything, or
 * one that keeps a list of what is on display. Noura reads or looks away on one page while omar
 * writes on another, and that list tells whether she was called. Each step starts from the screen
 * on which the step before has left her.
 */
import { ROOMS } from '@/android/arcade/table/room';
import { expect, goTo, signIn, signOut, test, turnTo } from '../app';

test.use({ permissions: ['notifications'] });

test('notifications are turned on and off, from the timeline by way of the profile', async ({
  page,
  server,
}) => {
  await server.people({ username: 'noura' });
  await signIn(page, 'noura');
  await page
    .getByRole('button', { name: /profile/i })
    .first()
    .click();
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Notifications and sounds' }).click();
  // A locator for the sentence in which the page makes its promise, not a JavaScript promise. It
  // is looked up anew at each check, so one serves before and after the switch.
  const promise = page.getByText('A browser shows notifications only while Zemb is open in it.');
  await expect(promise, 'before it is taken up').toBeVisible();
  const registered = page.waitForResponse(
    (answer) => answer.url().endsWith('/android-push') && answer.request().method() === 'POST',
  );
  await page.getByRole('button', { name: 'Enable notifications' }).click();
  expect((await registered).ok()).toBe(true);
  await expect(page.getByText('Inbox notifications are enabled.')).toBeVisible();
  await expect(promise).toBeVisible();

  const removed = page.waitForResponse((answer) => answer.request().method() === 'DELETE');
  await page.getByRole('button', { name: 'Turn off notifications' }).click();
  expect((await removed).ok()).toBe(true);
  await expect(page.getByRole('button', { name: 'Enable notifications' })).toBeVisible();

  // Chrome on Android gives the right, and refuses each notification of a page.
  await page.evaluate(() => {
    window.Notification = class {
      static permission = 'granted';
      constructor() {
        throw new TypeError('Illegal constructor.');
      }
    } as never;
  });
  await page.getByRole('button', { name: 'Refresh connection' }).click();
  await expect(page.getByText('This browser shows no notifications from Zemb.')).toBeVisible();
  // Turning them on could do nothing here, so it is not offered.
  await expect(page.getByRole('button', { name: 'Enable notifications' })).toBeHidden();

  await page.goBack();
  await signOut(page);
  await expect(page).toHaveURL('/auth');
  await page.goBack();
  await expect(page.getByRole('button', { name: 'Sign up' })).toBeVisible();
});

test('a bell that nobody would hear says so, and leads to the switch', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'omar' });
  const page = await openAs('noura', '/profile/omar');
  const ringing = () => page.getByRole('switch', { name: 'Notify me when they post' });
  // First the browser allows notifications and Zemb has them off, then the browser was never asked.
  for (const allowed of [true, false]) {
    // Takes back what test.use has granted, for the second round only.
    if (!allowed) await page.context().clearPermissions();
    await ringing().click();
    await expect(page.getByText("Notifications are off, so this bell won't reach you yet.")).toBeVisible();
    await page.getByRole('button', { name: 'Open settings' }).click();
    await expect(page.getByRole('button', { name: 'Enable notifications' })).toBeVisible();
    await page.goBack();
    // Turns the bell off again. The switch changes its name with its state, so the second round
    // would otherwise not find the one that it taps first.
    await page.getByRole('switch', { name: 'Stop post notifications' }).click();
  }
});

test('a chat rings in one place, and only while it is not before its reader', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'omar', displayName: 'Omar' });
  const id = await server.conversation({ members: ['noura', 'omar'], lines: [{ by: 'omar', body: 'Hi' }] });
  // The blank page comes first because an init script runs only in documents that are loaded after
  // it was added, and the app must find the replaced class from its very start.
  const noura = await openAs('noura', 'about:blank', { messages: true });
  await noura.addInitScript(() => {
    const shade: Shown[] = [];
    class Shown {
      static requestPermission = async () => 'granted';
      readonly tag: string;
      constructor(_title: string, { tag, data }: { tag: string; data?: unknown }) {
        // A real notification refuses data that cannot be cloned, such as a function, and this one
        // throws for it as well.
        structuredClone(data);
        this.tag = tag;
        shade.push(this);
      }
      close() {
        // It takes itself out by identity, so others that carry the same tag would stay.
        shade.splice(shade.indexOf(this), 1);
      }
    }
    Object.assign(window, { shade, Notification: Shown });
  });
  // Runs as a string because shade is a global of the page and unknown to TypeScript here. Only
  // the tags come back, in the order in which they were shown.
  const shade = () => noura.evaluate('shade.map(({ tag }) => tag)');
  await noura.goto('/settings/notifications');
  await noura.getByRole('button', { name: 'Enable notifications' }).click();
  await expect(noura.getByText('Inbox notifications are enabled.')).toBeVisible();

  await goTo(noura, `/chat/${id}`);
  await expect(noura.getByText('Hi', { exact: true })).toBeVisible();
  const omar = await openAs('omar', `/chat/${id}`, { messages: true });
  async function write(text: string) {
    await omar.getByRole('textbox', { name: 'Message', exact: true }).fill(text);
    await omar.getByRole('button', { name: 'Send', exact: true }).click();
  }
  await write('Are you there?');
  // The two are 'Hi' and 'Are you there?'. Once omar sees both as read, the message has surely
  // reached noura, so the empty list on the next line is no matter of having looked too soon.
  await expect(omar.getByRole('img', { name: 'Read', exact: true })).toHaveCount(2);
  expect(await shade()).toEqual([]);

  // Under another screen the chat goes on loading, which is not reading.
  await noura.getByRole('button', { name: 'More' }).click();
  await noura.getByRole('button', { name: 'Visit Omar' }).click();
  await expect(noura).toHaveURL(/profile/);
  await write('Hello?');
  await write('Well then');
  // Two messages came, but the tag is made of the chat's id and stands in the list once.
  await expect.poll(shade).toEqual([`/messages/${id}`]);
  // 'Hello?' and 'Well then' wait, although the chat is still loaded beneath the profile.
  await expect(omar.getByRole('img', { name: 'Not read yet' })).toHaveCount(2);

  // A tap brings it to the front, whatever lay over the screen.
  await noura.getByRole('button', { name: 'Profile menu' }).click();
  await expect(noura.getByRole('menu')).toBeVisible();
  // The replaced class has no tap of its own, so the handler that the app has put on the
  // notification is called directly.
  await noura.evaluate('shade[0].onclick()');
  await expect(noura.getByRole('menu')).toBeHidden();
  await expect(noura.getByText('Well then')).toBeVisible();
  await expect(omar.getByRole('img', { name: 'Not read yet' })).toHaveCount(0);
  // Reading the chat also takes its notification away.
  await expect.poll(shade).toEqual([]);

  // The app was left with this very chat in front: it does not open over itself.
  await turnTo(noura, 'hidden');
  await write('Still there?');
  // The chat is still the front screen, but a page that is hidden does not count as read.
  await expect.poll(shade).toEqual([`/messages/${id}`]);
  await noura.evaluate('shade[0].onclick()');
  await turnTo(noura, 'visible');
  await expect(noura.getByText('Still there?')).toBeVisible();
  // One step back has to reach the profile. Had the tap opened the chat a second time, the same
  // chat would show here.
  await noura.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(noura).toHaveURL(/profile/);

  // So does a table, for whoever is asked to play on there.
  const table = await server.door<{ id: string }>('table', { game: 'chess', players: ['noura', 'omar'] });
  // Seats count from zero, so seat 0 is noura, the first of the players above.
  const nudge = { channel: 'town', body: '@Noura', nudgeSeat: 0 };
  await omar.request.post(`${ROOMS}/${table.id}/messages`, { data: nudge });
  // The tag names the room, while the screen opened next has the address of the table. Opening the
  // one has to clear the other.
  await expect.poll(shade).toEqual([`/arcade/room/${table.id}`]);
  await goTo(noura, `/arcade/table/${table.id}`);
  await expect.poll(shade).toEqual([]);

  // Also where Back alone never leads out.
  await goTo(noura, '/');
  await noura.getByRole('tab', { name: 'Timeline' }).hover();
  // Pressed and not let go: the hold on the tab is what brings up the heading, and the button is
  // released only after that. The hover comes first, as the press lands wherever the pointer is.
  await noura.mouse.down();
  await expect(noura.getByRole('heading', { name: 'zemb terminal' })).toBeVisible();
  await noura.mouse.up();
  await write('And now?');
  await expect.poll(shade).toEqual([`/messages/${id}`]);
  await noura.evaluate('shade[0].onclick()');
  // The tap gets past that screen as well and ends in the chat.
  await expect(noura.getByText('And now?')).toBeVisible();
});
