/*
 * Plays the ways into and out of an account in a browser: by password, mailed code, reset link and
 * second factor, and also where a sign-in is refused, ended by the server or cut off from it.
 * Tests make the people they need through server and take codes and links from server.mailed. A
 * test that provokes failures adds their text to expectedErrors first. The steps of a test build
 * on each other, as page, cookies and server state carry over.
 */
import { createHmac } from 'node:crypto';
import { expect, logIn, PASSWORD, rest, signIn, signOut, test } from '../app';

const REFUSED = 'Failed to load resource';
const OFFLINE = 'net::ERR';
/** The secret of accounts that tests make with a second factor. */
const TOTP_SECRET = 'zembdemozembdemozembdemozembdemo';

/**
 * Works out the time-based one-time code that an authenticator app would show now. The counter is
 * the number of whole 30-second steps since 1970, as eight big-endian bytes: at 59,000 ms it is 1,
 * at 60,000 ms it is 2. The secret enters the HMAC as plain text, without Base32 decoding.
 */
function authenticatorCode(): string {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(Math.floor(Date.now() / 30_000)));
  const digest = createHmac('sha1', TOTP_SECRET).update(counter).digest();
  // The low four bits of the last of the 20 digest bytes choose where to read: 0x5a gives offset
  // 10, so bytes 10 to 13. At offset 15, the highest, the read ends at byte 18. The top bit is
  // cleared to leave a 31-bit number.
  const number = digest.readUInt32BE(digest[19] & 15) & 0x7fffffff;
  // The remainder can have fewer than six digits, and the code needs its leading zeros: 42 becomes
  // 000042.
  return String(number % 1_000_000).padStart(6, '0');
}

test('a password signs in, and the sign-in outlives restarts of page and server', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(REFUSED);
  await server.people({ username: 'noura' });
  await page.goto('/settings');
  await expect(page).toHaveURL('/auth');

  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByLabel('Username or email').fill('@noura');
  await page.getByLabel('Password', { exact: true }).fill('wrong-password');
  // Without exact, a name matches in part and in any case, so 'Log in with an email code' would
  // match as well, and Playwright refuses to click when a locator finds two elements.
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await expect(page.getByRole('alert')).toBeVisible();
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await expect(page).toHaveURL('/settings');

  const signedIn = page.getByRole('button', { name: 'Sign out' });
  await page.reload();
  await expect(signedIn).toBeVisible();
  await server.stop();
  await server.start();
  await page.reload();
  await expect(signedIn).toBeVisible();
});

test('a code from the inbox signs in', async ({ page, server, expectedErrors }) => {
  expectedErrors.push(REFUSED);
  await server.people({ username: 'sami', email: 'sami@demo.example' });
  await page.goto('/');
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByRole('button', { name: 'Log in with an email code' }).click();
  await page.getByLabel('Email address').fill('sami@demo.example');
  await page.getByRole('button', { name: 'Send code' }).click();
  await expect(page.getByText('Enter the sign-in code sent to sami@demo.example.')).toBeVisible();
  await page.getByLabel('Verification code').fill('000000');
  await page.getByRole('button', { name: 'Verify' }).click();
  await expect(page.getByRole('alert')).toBeVisible();
  // As a small phone ends the app behind the one with the letters.
  await page.reload();
  await expect(page.getByText('Enter the sign-in code sent to sami@demo.example.')).toBeVisible();
  // No second code is asked for, so the wrong try and the reload must both leave the mailed one
  // usable.
  await page.getByLabel('Verification code').fill(await server.mailed('sami@demo.example'));
  await page.getByRole('button', { name: 'Verify' }).click();
  await expect(page).toHaveURL('/');
  await expect(page.getByRole('button', { name: 'Create a post' })).toBeVisible();
  await page.goto('/settings');
  await signOut(page);
  await expect(page.getByRole('button', { name: 'Log in' })).toBeVisible();
});

test('a forgotten password is chosen anew, and from there the way leads back in', async ({
  page,
  server,
}) => {
  await server.people({ username: 'sami', email: 'sami@demo.example' });
  await page.goto('/');
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByRole('button', { name: 'Forgot password?' }).click();
  await page.getByLabel('Email address').fill('sami@demo.example');
  await page.getByRole('button', { name: 'Send reset link' }).click();
  await expect(page.getByRole('alert')).toContainText('a reset link is on its way');
  await page.goto(await server.mailed('sami@demo.example'));
  const password = page.getByLabel('New password');
  await password.fill('a new evening');
  await page.getByLabel('Show password').check();
  await expect(password).toHaveAttribute('type', 'text');
  const café = { contentType: 'text/html', body: '<p>Welcome to our café</p>' };
  // The first save is answered by HTML with status 200, which the app must not take for success.
  // The route serves one call, so the second save reaches the server, and it works without the
  // password being typed again.
  await page.route('**/reset-password', (call) => call.fulfill(café), { times: 1 });
  await page.getByRole('button', { name: 'Save password' }).click();
  await expect(page.getByRole('status')).toHaveText('Please try again.');
  await page.getByRole('button', { name: 'Save password' }).click();
  await page.getByRole('link', { name: 'Sign in' }).click();
  await expect(page.getByRole('button', { name: 'Log in' })).toBeVisible();

  // The same letter opened once more.
  await page.goto(await server.mailed('sami@demo.example'));
  await expect(page.getByRole('heading', { name: 'This link has expired' })).toBeVisible();
  await expect(page.getByRole('link', { name: 'Sign in' })).toBeVisible();
});

test('an account with a second factor asks for its code, and for the password again once that is too old', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(REFUSED);
  await server.people({ username: 'jonas', note: 'two-factor' });
  await page.goto('/');
  await page.getByRole('button', { name: 'Log in' }).click();
  const question = page.getByRole('heading', { name: 'Two-factor authentication' });
  // Needs the sign-in form on the screen and ends once the code is asked for. It runs three times:
  // at the start, after the lost cookie and after too many wrong codes.
  const enterPassword = async () => {
    await page.getByLabel('Username or email').fill('jonas');
    await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await page.getByRole('button', { name: 'Log in', exact: true }).click();
    await expect(question).toBeVisible();
  };
  await enterPassword();
  await page.reload();
  await expect(question).toBeVisible();
  // Taking this cookie away has the effect of a password step that is too old: the question is
  // still on the screen, but the next code is answered with the wish for the password.
  await page.context().clearCookies({ name: 'zemb.two_factor' });
  await page.getByLabel('Verification code').fill('000000');
  await page.getByRole('button', { name: 'Verify' }).click();
  await expect(page.getByRole('alert')).toContainText('Please enter your password again');
  await enterPassword();
  // Six wrong codes, 000000 to 000005: the first five, with tries from 0 to 4, may be followed by
  // another, and the sixth ends the attempt.
  for (let tries = 0; tries < 6; tries++) {
    await page.getByLabel('Verification code').fill(`00000${tries}`);
    await page.getByRole('button', { name: 'Verify' }).click();
    await expect(page.getByRole('alert')).toContainText(
      tries < 5 ? 'try the next one' : 'Too many wrong codes',
    );
  }
  await enterPassword();
  // Worked out right before it is filled in, because the code changes every 30 seconds.
  await page.getByLabel('Verification code').fill(authenticatorCode());
  await page.getByRole('button', { name: 'Verify' }).click();
  await expect(page).toHaveURL('/');
});

test('an unverified address is verified on the way in', async ({ page, server }) => {
  await server.people({ username: 'rami', email: 'rami@demo.example', note: 'unverified' });
  await page.goto('/');
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByLabel('Username or email').fill('rami');
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Verify your email' })).toBeVisible();
  await page.getByLabel('Verification code').fill(await server.mailed('rami@demo.example'));
  await page.getByRole('button', { name: 'Verify' }).click();
  await expect(page).toHaveURL('/');
});

test('a restricted account is told why and leaves the way free for another', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(REFUSED);
  await server.people({ username: 'dana', note: 'restricted' }, { username: 'noura' });
  await page.goto('/');
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByLabel('Username or email').fill('dana');
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await expect(page.getByRole('alert')).toBeVisible();
  // Noura signs in on the same page with the same cookies, so anything that the refusal left
  // behind would be in her way.
  await signIn(page, 'noura');
});

test('signing out without a connection holds, and leaves no signed-in screen to go back to', async ({
  page,
  context,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(OFFLINE, REFUSED);
  await server.people({ username: 'noura' }, { username: 'sami' });
  // Lists the scripts that the current document has loaded. A name ending in .js is kept, and any
  // other becomes an empty array, which flatMap drops. The browser starts this list anew with each
  // document.
  const scripts = () =>
    page.evaluate(() =>
      performance.getEntriesByType('resource').flatMap(({ name }) => (name.endsWith('.js') ? name : [])),
    );
  await page.goto('/auth');
  await expect(page.getByRole('button', { name: 'Sign up' })).toBeVisible();
  const ofSignIn = await scripts();
  await signIn(page, 'noura');
  // A routed page has no cache, as after an update: the screen that she signed in on is to be fetched anew.
  await page.route('**/*.js', (script) => script.fallback());
  // These two full loads clear what was in memory, so the scripts of the sign-in count only if
  // fetched again. They also leave signed-in screens in the history for the step back.
  await page.goto('/friends');
  await page.goto('/settings');
  await expect(page.getByRole('button', { name: 'Sign out' })).toBeVisible();
  // Among the screens that may come next is the one to which a sign-out leads.
  await rest(page);
  // Has to hold before the connection goes, as nothing can be fetched after that. Other scripts
  // may be in the list too; only those of the sign-in must not be missing.
  await expect.poll(scripts).toEqual(expect.arrayContaining(ofSignIn));
  await context.setOffline(true);
  await signOut(page);
  await expect(page).toHaveURL('/auth');
  await expect(page.getByRole('button', { name: 'Sign up' })).toBeVisible();

  await context.setOffline(false);
  // The way back leads through the address of the sign-in to a page of its own, which is loaded first.
  const loaded = page.waitForEvent('load');
  await page.goBack();
  // The address was /auth before the step back too, so without this wait the next check could pass
  // before anything had moved.
  await loaded;
  await expect(page).toHaveURL('/auth');
  await page.reload();
  await expect(page).toHaveURL('/auth');

  // Nor does the next person land on one.
  await logIn(page, 'sami');
  await expect(page.getByRole('tab', { name: 'Timeline' })).toBeVisible();
  await rest(page);
  await expect(page).toHaveURL('/');
});

test('a remembered person gets in while the server cannot be reached', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(OFFLINE);
  await server.people({ username: 'noura' });
  await signIn(page, 'noura');
  // Cuts off the calls to the API alone, so that the reload still gets the page and its scripts.
  // It is set after the sign-in, which needs those calls.
  await page.route('**/api/**', (route) => route.abort('internetdisconnected'));
  await page.reload();
  await expect(page).toHaveURL('/');
  await expect(page.getByText('Offline. Showing your last update')).toBeVisible();
});

test('while nobody is signed in, every closed address leads to the sign-in, and the way back from an open one', async ({
  page,
  expectedErrors,
}) => {
  expectedErrors.push(REFUSED);
  for (const address of ['/checkin', '/arcade/room/1', '/arcade/solo/unknown', '/nowhere']) {
    await page.goto(address);
    await expect(page.getByRole('button', { name: 'Log in' })).toBeVisible();
  }
  for (const [address, title] of [
    ['/updates', 'App updates'],
    ['/arcade/ranking', 'Leaderboard'],
  ]) {
    await page.goto(address);
    await expect(page.getByRole('heading', { name: title })).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).click();
    await expect(page).toHaveURL('/auth');
  }
});

test('a sign-in that the server ended leads over the start back to where its person was', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(REFUSED);
  await server.people({ username: 'noura' });
  await signIn(page, 'noura');
  await page.goto('/settings/about');
  await expect(page.getByRole('heading').first()).toBeVisible();
  await page.context().clearCookies({ name: /session/ });
  await page.reload();
  await expect(page).toHaveURL('/auth');
  await logIn(page, 'noura');
  await expect(page).toHaveURL('/settings/about');

  // This time the cookies stay and the server is reset, so the sign-in that the browser still
  // holds must count for nothing.
  await server.door('reset', {});
  await page.reload();
  await expect(page).toHaveURL('/auth');
});
