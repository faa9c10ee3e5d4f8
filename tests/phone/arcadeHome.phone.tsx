/*
 * Walks through the arcade as one signed-in player, first by its home and sheets, then by joining
 * a table over a nearby phone. Each press depends on the screen that the one before it left open,
 * so the steps cannot be reordered.
 */
import { nearby } from './device/system';
import { openAs, press, see, shown, type, until } from './phone';

test('from the welcome to the home, its sheets, the ranking and the daily check-in', async () => {
  await openAs('layla_n', '/arcade');
  await press('Next');
  await press('Skip');
  await see(/your turn/);

  await press('Edit favourites');
  await press('Whist');
  await press('Done');
  // The first press on this name picks a favourite in the sheet; this one, after Done, opens the
  // game from the home.
  await press('Whist');
  await see('400 coins');
  await press('Close');

  await press('Join a table');
  await type('Table code or player', 'maya');
  await see('Join code MAYA');
  await press('Cancel');

  await press('Leaderboard');
  await see('Everyone');
  await press('Back');
  await press('Arcade settings');
  await press('Vibration');
  await press('Medals and rewards');
  await press('Check in');
  await see('Checked in today');
});

test('whoever has reached the other phone at the second try is no longer told that it was out of reach', async () => {
  await openAs('layla_n', '/arcade/nearby');
  await type('Table code', 'ABC234');
  await press('Join');
  nearby.isReached = false;
  nearby.onPeerFound('host', 'ABC234');
  await see(/^Could not reach the other phone/);
  nearby.isReached = true;
  nearby.onPeerFound('host', 'ABC234');
  // Something sent shows that the second try got through; before that, a missing error would prove
  // nothing.
  await until(() => nearby.sent.length > 0);
  expect(shown(/^Could not reach/)).toBeUndefined();
  await press('Leave table');
});
