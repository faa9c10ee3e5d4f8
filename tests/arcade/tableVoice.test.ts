/*
 * Checks who hears whom in a table's voice chat by the sound that arrives, not by labels alone.
 * watchLinks must run in a page before it joins, as it notes connections when they add a track.
 * voicesHeard compares the energy received over the connected ones, and hear polls until the
 * counts of the given pages all fit at once. Joining, muting, team talk and leaving follow each
 * other at one table.
 */
import { button } from '../app';
import { expect, type Page, test } from './table';

declare global {
  var voiceLinks: RTCPeerConnection[];
}

/** Notes the page's links. */
function watchLinks() {
  const { addTrack } = RTCPeerConnection.prototype;
  globalThis.voiceLinks = [];
  RTCPeerConnection.prototype.addTrack = function (track, ...streams) {
    voiceLinks.push(this);
    return addTrack.call(this, track, ...streams);
  };
}

/** How many of the others the page hears: the made-up microphones beep every second. */
const voicesHeard = (page: Page) =>
  page.evaluate(async () => {
    // Links from before a reconnection stay in the list, and this leaves them out.
    const open = voiceLinks.filter(({ connectionState }) => connectionState === 'connected');
    async function energy(link: RTCPeerConnection): Promise<number> {
      const rows = [...(await link.getStats()).values()];
      return rows.find(({ type }) => type === 'inbound-rtp')?.totalAudioEnergy ?? 0;
    }
    const before = await Promise.all(open.map(energy));
    await new Promise((resolve) => setTimeout(resolve, 1500));
    const after = await Promise.all(open.map(energy));
    // Total energy only grows, so a silent link shows as a rise near zero.
    return after.filter((now, index) => now - before[index] > 0.001).length;
  });

const hear = (...expected: [Page, number][]) =>
  expect
    .poll(() => Promise.all(expected.map(([page]) => voicesHeard(page))), { timeout: 40_000 })
    .toEqual(expected.map(([, voices]) => voices));

test('three players hear each other, a muted one is silent, and a team talks apart', async ({
  onlineTable,
  expectedErrors,
}) => {
  const players = ['noura', 'sami', 'reem'];
  const table = await onlineTable({ game: 'whist', players, lobby: true });
  const pages: Page[] = [];
  for (const player of players) {
    const page = await table.open(player);
    await page.evaluate(watchLinks);
    await button(page, 'Join voice').click();
    await expect(button(page, 'Mute')).toBeVisible();
    pages.push(page);
  }
  const [noura, sami, reem] = pages;
  await hear([noura, 2], [sami, 2], [reem, 2]);
  await expect(noura.getByTestId('voice-status')).toContainText('Sami');

  await button(sami, 'Mute').click();
  // Muting stops what Sami sends, not what he hears.
  await hear([noura, 1], [sami, 2], [reem, 1]);
  await expect(noura.getByTestId('voice-status')).not.toContainText('Sami');

  await button(sami, 'Unmute').click();
  // The app connects anew by itself, and so a request that fails on the way may put nobody out.
  expectedErrors.push('voice/token');
  await noura.route('**/voice/token', (route) => route.abort(), { times: 1 });
  for (const page of [noura, reem]) await button(page, 'Team only').click();
  // Noura and Reem sit at seats 0 and 2 as partners; Sami's partner seat is empty.
  await hear([noura, 1], [sami, 0], [reem, 1]);

  await button(reem, 'Back').click();
  await hear([noura, 0]);
});
