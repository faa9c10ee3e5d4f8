/*
 * Plays the sign-up from the form through the mailed code to the first screen, with its refusals,
 * and the ways in which it is broken off and taken up again. The first two tests work on the form
 * in the browser; the others post the account straight to the API and open the app afterwards. Who
 * sends that post decides whether the page already holds the cookies of the sign-up.
 */
import { expect, test } from '../app';

test('a person signs up: too young, bad code, taken name, then in', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  await server.people({ username: 'noura' });
  const portal = { body: '<h1>Log in to this network</h1>' };
  // The first request for the policy gets HTML with status 200, as from a network with a log-in
  // page of its own. Only one call is answered so, which lets 'Try again' reach the server.
  await page.route('**/api/mobile/auth-policy', (call) => call.fulfill(portal), { times: 1 });
  await page.goto('/');
  await page.getByRole('button', { name: 'Sign up' }).click();
  await page.getByRole('button', { name: 'Try again' }).click();

  const create = page.getByRole('button', { name: 'Create account' });
  await page.getByLabel('Day').fill('7');
  // An Arabic 3, which the form has to read like a Western one.
  await page.getByLabel('Month').fill('٣');
  // Counted from the current year, so that she is 17 or 18 and under the limit whenever the test
  // runs.
  await page.getByLabel('Year').fill(String(new Date().getFullYear() - 18));
  await page.getByRole('radio', { name: 'Female' }).click();
  await page.getByLabel('Username').fill('noura');
  await page.getByLabel('Email', { exact: true }).fill('new@demo.example');
  await page.getByLabel('New password').fill('long enough');
  await page.getByText('I agree to the Terms of Use and Privacy Policy.').click({ force: true });
  await expect(page.getByText('Zemb is for people aged 21 and over.')).toBeVisible();
  await expect(create).toBeDisabled();
  // Two years to be questioned: one of two digits, and 1415 in Arabic digits, which in the Islamic
  // calendar falls in 1994 and 1995.
  for (const year of ['95', '١٤١٥']) {
    await page.getByLabel('Year').fill(year);
    await expect(page.getByText('Check the date before you send it.')).toBeVisible();
  }

  await page.getByLabel('Year').fill('1995');
  // On a small phone each refusal comes into sight above the long form, also in the same words again.
  await page.setViewportSize({ width: 360, height: 640 });
  // Arabic letters and a capital break the same rule. The click scrolls to the button again, so
  // the second refusal must bring its message back into sight although the words are the same.
  for (const refused of ['نورة', 'Noura']) {
    await page.getByLabel('Username').fill(refused);
    await create.click();
    await expect(page.getByText(/lowercase letters, numbers, or _/)).toBeInViewport();
  }
  await page.getByLabel('Username').fill('noura');
  await create.click();
  await expect(page.getByRole('heading', { name: 'Join Zemb' })).toBeVisible();
  await page.getByLabel('Username').fill('noura_new');
  await page.getByLabel('Email', { exact: true }).fill('new@demo.exampel');
  await create.click();

  // Nobody reads letters there. The way back leads to the form, which still holds the rest.
  await expect(page.getByText('Enter the verification code sent to new@demo.exampel.')).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: 'Sign up' }).click();
  await page.getByLabel('Email', { exact: true }).fill('new@demo.example');
  // The password is the one thing to be typed again. Apart from it the test corrects only the
  // address, so name, date and consent must still be there for the button to work.
  await expect(page.getByLabel('New password')).toHaveValue('');
  await page.getByLabel('New password').fill('long enough');
  // Sends noura_new a second time with another address, so the unfinished first sign-up must not
  // make that name count as taken.
  await create.click();

  await expect(page.getByText('Enter the verification code sent to new@demo.example.')).toBeVisible();
  await page.getByLabel('Verification code').fill('000000');
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.getByRole('heading', { name: 'Check your email' })).toBeVisible();
  await page.getByLabel('Verification code').fill(await server.mailed('new@demo.example'));
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page).toHaveURL('/');
});

test('a sign-up that was given up is not read by whoever holds the phone next', async ({ page }) => {
  await page.clock.install();
  await page.goto('/');
  const open = () => page.getByRole('button', { name: 'Sign up' }).click();
  const leave = () => page.getByRole('button', { name: 'Back' }).click();
  const email = page.getByLabel('Email', { exact: true });
  await open();
  await email.fill('noura@demo.example');
  await leave();
  // One minute away is short enough to keep the form. The five minutes after the return make six
  // since she first left, so a countdown that went on would have emptied it. Five minutes away in
  // one stretch do.
  await page.clock.fastForward('01:00');
  await open();
  // Nor does it go from before its writer, who has come back.
  await page.clock.fastForward('05:00');
  await expect(email).toHaveValue('noura@demo.example');
  await leave();
  await page.clock.fastForward('05:00');
  await open();
  await expect(email).toHaveValue('');
});

test('a sign-up that a phone has ended behind the letter goes on at its code, and asks for the rest once', async ({
  page,
  server,
}) => {
  const email = 'half@demo.example';
  const details = { email, password: 'long enough', name: 'half_way', username: 'half_way' };
  const headers = { 'x-kdl-age-confirmed-13-plus': 'true' };
  // page.request shares its cookies with the page, so the browser holds this sign-up as if it had
  // been made there.
  await page.request.post('/api/auth/sign-up/email', { data: details, headers });

  await page.goto('/signup');
  await expect(page.getByText(`Verify ${email} with the code sent to your inbox.`)).toBeVisible();
  await page.getByLabel('Verification code').fill(await server.mailed(email));
  await page.getByRole('button', { name: 'Verify' }).click();
  await expect(page.getByRole('heading', { name: 'Before you carry on' })).toBeVisible();
  await page.getByLabel('Day').fill('7');
  await page.getByLabel('Month').fill('3');
  await page.getByLabel('Year').fill('1995');
  // Exact, because 'Female' contains 'male' and upper and lower case make no difference otherwise.
  await page.getByRole('radio', { name: 'Male', exact: true }).click();
  // The tour begins only then: below the questions this would end it.
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.getByRole('heading', { name: 'Before you carry on' })).toBeHidden();
  await expect(page.getByRole('button', { name: 'Skip tour' })).toBeVisible();
  await expect(page.getByText(/joined Zemb/)).toBeVisible();
  const asked = page.waitForResponse('**/api/mobile/bootstrap');
  await page.reload();
  // The questions are hidden as well while the app has yet to hear from the server, so the last
  // check counts only after this answer.
  await asked;
  await expect(page.getByRole('button', { name: 'Create a post' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Before you carry on' })).toBeHidden();
});

test('a sign-up that is left at its code asks for that once', async ({ page }) => {
  const details = {
    email: 'gone@demo.example',
    password: 'long enough',
    name: 'gone_off',
    username: 'gone_off',
  };
  const headers = { 'x-kdl-age-confirmed-13-plus': 'true' };
  await page.request.post('/api/auth/sign-up/email', { data: details, headers });

  await page.goto('/');
  await expect(page.getByText(`Verify ${details.email} with the code sent to your inbox.`)).toBeVisible();
  const ended = page.waitForResponse('**/api/auth/sign-out');
  await page.getByRole('button', { name: 'Back' }).click();
  // A reload before this answer could break the request off and leave the sign-up standing.
  await ended;
  const asked = page.waitForResponse('**/api/auth/get-session*');
  await page.reload();
  await asked;
  await expect(page.getByRole('button', { name: 'Sign up' })).toBeVisible();
  await expect(page.getByText(details.email)).toBeHidden();
});

test('who left the sign-up at its code and comes in by another hears at once that she needs a new password', async ({
  page,
  server,
  request,
}) => {
  const email = 'left@demo.example';
  const details = { email, password: 'long enough', name: 'left_early', username: 'left_early' };
  const headers = { 'x-kdl-age-confirmed-13-plus': 'true', 'x-zemb-signup-gender': 'female' };
  // The request fixture has cookies of its own, apart from those of the page, which therefore
  // opens without this sign-up and shows 'Log in'.
  await request.post('/api/auth/sign-up/email', { data: details, headers });

  await page.goto('/');
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByRole('button', { name: 'Log in with an email code' }).click();
  await page.getByLabel('Email address').fill(email);
  await page.getByRole('button', { name: 'Send code' }).click();
  await expect(page.getByText(`Enter the sign-in code sent to ${email}.`)).toBeVisible();
  await page.getByLabel('Verification code').fill(await server.mailed(email));
  await page.getByRole('button', { name: 'Verify' }).click();
  const note = page.getByRole('alertdialog', { name: 'You need a new password' });
  await note.getByRole('button', { name: 'OK' }).click();
  await expect(page.getByRole('heading', { name: 'Before you carry on' })).toBeVisible();

  // The test never asks for this letter: after the sign-in by code, server.mailed gives a link for
  // choosing a password where it gave a code before.
  await page.goto(await server.mailed(email));
  await page.getByLabel('New password').fill('a new evening');
  // Two clicks in quick succession must still end in success, though a reset link works only once.
  await page.getByRole('button', { name: 'Save password' }).dblclick();
  await expect(page.getByRole('status')).toHaveText('Done. You can sign in with your new password.');
});
