/*
 * Seats players at tables that the test server stages in a given game, phase or number of steps,
 * and then plays them through the rendered screen. The tests sign in first, because sitAt opens
 * the table as whoever is signed in. Later changes to a match go through the same server door, and
 * the open screen has to follow them without being reloaded. The simulated device tells whether
 * the screen lies on its side and whether its contents are kept from screenshots.
 */
import { fireEvent } from '@testing-library/react-native';
import type { WaterTowerState } from '@/android/arcade/social/waterTowerState';
import { device, go, openAs, press, screen, see, server, settle, type, until } from './phone';

const TOWN = ['layla_n', 'noura_k', 'sami_waves', 'maya_rose', 'yousef_q'];

/** Opens a match under way, past its intro. */
async function sitAt(table: object) {
  // The given table is spread last, so it can replace the two default players, as the games for
  // five do. A turn lasts 3,600,000 ms, one hour, so that none runs out during a test.
  const { id } = await server.door<{ id: string }>('table', {
    players: TOWN.slice(0, 2),
    turnMs: 3_600_000,
    ...table,
  });
  await go(`/arcade/table/${id}`);
  // Either label tells that the board is drawn; the intro can be looked for only after that.
  await see(/^(Table voice|Sort by runs)$/);
  await settle();
  // The intro is not there at every table, so its absence must not fail the test.
  if (screen.queryByText("Got it, let's play")) await press("Got it, let's play");
  return id;
}

test('chess, wizard chess, dots and boxes, Ludo and Tile Run draw a match under way and take a move', async () => {
  await openAs('layla_n', '/arcade/nearby');
  await sitAt({ game: 'chess' });
  await press('e2 wp');
  await press('e4');
  await see('e4 wp');

  await sitAt({ game: 'wizards_chess' });
  await press('Protego ×1');
  await press('a2 wp');
  await see('Protego ×0');

  await sitAt({ game: 'dots', steps: 44 });
  await see('Upright line 30');

  // With the turn, the phase and a six already set, a piece can be moved without a throw that
  // depends on chance.
  await sitAt({ game: 'ludo', teamMode: true, steps: 120, state: { turnSeat: 0, phase: 'move', dice: 6 } });
  await press(/^Move piece/);
  await press('Play-by-play');
  await press('Close');

  await sitAt({ game: 'tile_run', steps: 48, state: { turnSeat: 0 } });
  await see('Sort by runs');
  // The test renderer computes no layout, so the floor learns its size only from this event.
  fireEvent(screen.getByTestId('floor'), 'layout', { nativeEvent: { layout: { width: 680, height: 240 } } });
  const tile = await see(/^(crimson|blue|gold|chalk) \d+$/);
  const finger = { identifier: '0', pageX: 300, pageY: 100 };
  // The drag starts at height 300 and ends at 100 with the same x, which takes the tile 200
  // upwards.
  fireEvent(tile, 'touchStart', { nativeEvent: { ...finger, pageY: 300, touches: [finger] } });
  fireEvent(tile, 'touchMove', { nativeEvent: { ...finger, touches: [finger] } });
  await settle();
  await see('Move this set');
  await press(/^Draw a tile/);
  await see(/drew a tile/);
  // What a notification opens over the match stands upright.
  expect(device.onItsSide).toBe(true);
  await go('/inbox');
  expect(device.onItsSide).toBe(false);
});

test('by night nobody in the room hears who taps', async () => {
  await openAs('layla_n', '/arcade/nearby');
  const { default: sounds } = jest.requireActual('react-native/Libraries/Components/Sound/SoundManager');
  const click = jest.spyOn(sounds, 'playTouchSound');
  // The spy goes on counting across both rounds: still 0 after the night, then 1 in total after
  // the day.
  for (const [phase, title, clicks] of [
    ['night', 'Night 1', 0],
    ['day', 'Day 1', 1],
  ] as const) {
    await sitAt({ game: 'mafia', players: TOWN, until: phase });
    await see(title);
    const { props } = screen.getByRole('button', { name: 'Tap to see your role and clues' });
    const touch = { currentTarget: 1, nativeEvent: { touches: [] }, persist() {} };
    // Calling the responder handlers runs React Native's own press handling, which is where the
    // touch sound is played. Firing just the press event would pass it by.
    for (const part of [props.onResponderGrant, props.onResponderRelease]) part(touch);
    await settle();
    expect(click).toHaveBeenCalledTimes(clicks);
  }
});

test('whom a Watchman taps for show is not chosen once the Watchman is asked', async () => {
  await openAs('layla_n', '/arcade/nearby');
  const id = await sitAt({ game: 'watertower', players: TOWN });
  const { match } = await server.door<{ match: WaterTowerState }>(`table/${id}`);
  const roles = ['watchman', 'phantom', 'empath', 'heir', 'marksman'] as const;
  // Roles are dealt by place in the list, and the true and the perceived role are the same, so
  // nobody is mistaken about their own. The first player becomes the Watchman, the fourth the
  // heir.
  const players = match.players.map((player, at) => ({
    ...player,
    trueRole: roles[at],
    perceivedRole: roles[at],
  }));
  await server.door(`table/${id}`, { state: { players, dayNumber: 2 } });
  await see('Night 2');
  await press('Tap to see your role and clues');
  await see(/^You may still be asked/);
  // This tap comes while the Watchman has not been asked yet, so it may lead only to a pretended
  // choice.
  await press('Maya');
  await see('Pretend to choose');
  // The recorded action moves the night on, and the prompt on the open screen changes from
  // pretending to choosing.
  await server.door(`table/${id}`, { state: { nightActions: { 1: [0] } } });
  await see('Choose a player');
  await press('Sami');
  // One of one is Sami alone; had the tap on Maya been kept, the single place would have been
  // taken before.
  await see('Confirm (1/1)');
});

test("Mafia, and Water Tower with its notes and the Storyteller's console", async () => {
  await openAs('layla_n', '/arcade/nearby');
  await sitAt({ game: 'mafia', players: TOWN, until: 'vote' });
  expect(device.secured).toBe(false);
  await press('Tap to see your role and clues');
  await press(/^Private tag for/);
  await see(/: Trust$/);
  // The list of recent apps would show the open card.
  expect(device.secured).toBe(true);

  await sitAt({ game: 'watertower', players: TOWN, until: 'day' });
  await press('My notes');
  await press('Sami');
  await type('Notes on this villager', 'Too quiet');

  // The notes replace the open card of the match before, so the protection has to be lifted again.
  // It may follow a moment later, hence the wait.
  await until(() => !device.secured);

  await openAs('omar_dunes', '/arcade/nearby');
  // The player who is signed in has to be among those seated, so this table has six.
  await sitAt({ game: 'watertower', players: ['omar_dunes', ...TOWN], until: 'night_review' });
  await press('Override');
  // There it would show every role.
  expect(device.secured).toBe(true);
  await press('Send override');
  await see('Approved');
  // Leaving the table with the console still in use must lift the protection too, or the rest of
  // the app would stay secured.
  await go('/inbox');
  await until(() => !device.secured);
});
