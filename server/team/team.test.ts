/*
 * Checks the routes for team applications from outside: first which forms and people are refused,
 * then one application on its way from sending to the oath. No route here accepts anybody, so SQL
 * sets that status directly.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { BLANK_FORM, TEAM_APPLICATIONS } from '@/support/team/application';
import { sql } from '../base/sql';
import { startServer, type TestServer } from '../testing';

let server: TestServer;
beforeEach(async () => {
  server = await startServer();
});
afterEach(async () => {
  await server.stop();
});

const [GET, POST, DELETE] = ['GET', 'POST', 'DELETE'].map((method) => `${method} ${TEAM_APPLICATIONS}`);
/**
 * Valid as it stands, with a reason of exactly ten characters. The tests change one field at a
 * time, so a refusal can only be due to that field.
 */
const form = {
  ...BLANK_FORM,
  experience: ['it'],
  experienceYears: '1_3',
  hours: '4_7',
  reason: 'Ten chars.',
};

test('a form that breaks a rule is refused, and so is who may not apply', async () => {
  const ada = await server.person('ada');
  for (const change of [
    { languages: [] },
    { hours: null },
    { role: 'boss' },
    { role: 'staff', track: null },
    { reason: 'Nine char   ' },
    { link: 'javascript:alert(1)' },
  ]) {
    // The change is part of the comparison, so a failure names the rule that let it through.
    expect([change, (await ada.call(POST, { ...form, ...change })).status]).toEqual([change, 400]);
  }
  // Without a WHERE this reaches everybody made so far, which is ada; the staff member comes after
  // it.
  await server.app.house.store.run(sql`UPDATE user SET birthDate = NULL`);
  const staff = await server.person('house', { role: 'management' });
  for (const [{ call }, reason] of [
    [ada, 'under_age'],
    [staff, 'already_team'],
  ] as const) {
    expect((await call(POST, form)).status).toBe(403);
    expect((await call(GET)).body).toMatchObject({ application: null, canApply: false, reason });
  }
});

test('from applying over withdrawing to the oath, which only the accepted swear', async () => {
  const [ada, bob] = [await server.person('ada'), await server.person('bob')];
  // Spaces around the link and a capital HTTPS are accepted: the 409 that follows proves that this
  // application went in.
  await ada.call(POST, { ...form, link: ' HTTPS://cv.example ' });
  expect((await ada.call(POST, form)).status).toBe(409);
  expect((await ada.call(DELETE)).status).toBe(200);
  // Sent again by a phone whose line has died.
  expect((await ada.call(DELETE)).status).toBe(200);
  expect((await ada.call(GET)).body).toMatchObject({ application: { status: 'withdrawn' }, canApply: true });

  await ada.call(POST, form);
  const oath = { action: 'acceptOath', applicationId: (await ada.call(GET)).body.application.id };
  expect((await ada.call(POST, oath)).status).toBe(404);
  // Only the second application is left to accept, since sending it removed the withdrawn one.
  await server.app.house.store.run(sql`UPDATE teamApplication SET status = 'accepted'`);
  expect((await bob.call(POST, oath)).status).toBe(404);
  expect((await ada.call(GET)).body).toMatchObject({ application: { oathAcceptedAt: '' }, oath: {} });
  await ada.call(POST, oath);
  expect((await ada.call(GET)).body).toMatchObject({
    application: { oathAcceptedAt: expect.stringMatching(/^20/) },
    reason: 'already_team',
  });
});
