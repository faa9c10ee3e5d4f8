/*
 * Tests the status screen in two ways. The first test runs a whole server, moves its clock and
 * breaks its disk, then reads the incidents through the call. The second hands made-up outages
 * straight to overviewOf, to pin down the sums.
 */
import { rmSync, writeFileSync } from 'node:fs';
import { expect, onTestFinished, test } from 'vitest';
import { clock, DAY, HOUR, MINUTE } from '../base/clock';
import { uploadsIn } from '../files/files';
import { startServer } from '../testing';
import { overviewOf } from './report';
import type { Outage } from './watch';
import { wordsIn } from './words';

test('a silence and a broken disk are recorded as incidents', async () => {
  const server = await startServer();
  onTestFinished(() => server.stop().then(clock.reset));
  const { call } = await server.person('ada');
  const ask = async (query: string) => (await call(`GET /api/mobile/status?${query}`)).body;
  expect(await ask('page=0')).toMatchObject({
    overall: { state: 'operational' },
    available: true,
    hasOlder: false,
  });

  // The hour passes without a check in between, so the next one records a silence of 60 minutes.
  await clock.advance(HOUR);
  const uploads = uploadsIn(server.dataDir);
  rmSync(uploads, { recursive: true });
  // A file where the folder should be makes mkdir fail, and with it the probe.
  writeFileSync(uploads, 'in the way');
  await clock.advance(MINUTE);
  const broken = await ask('page=0');
  expect(broken).toMatchObject({
    overall: { state: 'partial' },
    openIncidents: [{ title: 'Uploads are failing' }],
  });

  // Removing the file is enough: the next check makes the folder again.
  rmSync(uploads);
  await clock.advance(MINUTE);
  const { incidents } = await ask('history=true');
  expect(incidents).toMatchObject([{ id: broken.openIncidents[0].id, status: 'Resolved' }, {}]);
  expect((await ask(`incident=${incidents[1].id}`)).incident.updates[0].body).toBe(
    'Working again after 60 min.',
  );
  expect(await ask('incident=unknown')).toEqual({});
});

test('uptime counts only watched time, and overlapping outages once', () => {
  const now = 100 * DAY + 12 * HOUR;
  // The server's 10 minutes lie within the last hour of the uploads outage.
  const outages: Outage[] = [
    { id: 'a', service: 'uploads', startedAt: 99 * DAY - 5 * HOUR, endedAt: 99 * DAY + HOUR },
    { id: 'b', service: 'server', startedAt: 99 * DAY, endedAt: 99 * DAY + 10 * MINUTE },
  ];
  const overview = (page: number) =>
    overviewOf({ watch: { since: 98 * DAY, checkedAt: now }, outages, now }, page, wordsIn('en'));
  const [app, media] = overview(0).groups;
  const lastDays = (group: typeof app) => group.components[0].cells.slice(-4).map(({ state }) => state);
  // Days 97 to 100, of which 97 was before the first check.
  expect(lastDays(app)).toEqual(['unknown', 'operational', 'degraded', 'operational']);
  expect(lastDays(media)).toEqual(['unknown', 'full', 'partial', 'operational']);
  // Watched are 60 hours, from day 98 to noon of day 100, and 6 of them were down.
  expect(media.uptime).toBeCloseTo(1 - 6 / 60);
  expect(overview(1).groups[0].uptime).toBeNull();
});
