/*
 * Plays the solo arcade games through their screens and checks that a game, its settings and its
 * score outlast leaving, going back and the end of the app. The helpers open a game past its
 * introduction and swipe across its surface. Some tests arrange the outcome beforehand, with a
 * fixed random number, a stored campaign or a run that starts at the flag. Such preparation has to
 * come before the game is opened, because the opening game takes it up.
 */
import { fireEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { loadProgress, storedProgress } from '@/android/arcade/rewards/progressStore';
import { storedCampaign } from '@/android/arcade/solo/host/recordsStore';
import * as platformer from '@/android/arcade/solo/zembRun/state';
import { changeAccount } from '@/core/account';
import { setOffline } from '@/core/connection';
import { files } from '@/platform/storage/files';
import { comeToFront, pullShade } from './device/device';
import { device, go, openAs, press, request, screen, see, settle, shown, start, until } from './phone';

/**
 * For the first visit to a game, where the introduction has to be pressed away. Later visits in
 * these tests use go alone.
 */
async function open(game: string) {
  await go(`/arcade/solo/${game}`);
  await press("Got it, let's play");
}

/**
 * A sideways swipe from x = 100 to 100 + dx at a constant height: -40 ends at 60 and goes left, 40
 * ends at 140 and goes right. The touches are empty at the end because the finger has been lifted.
 */
async function swipe(surface: string, dx: number) {
  const view = await see(surface);
  const at = (pageX: number) => ({ pageX, pageY: 0, locationX: 0, locationY: 0 });
  fireEvent(view, 'touchStart', { nativeEvent: { ...at(100), touches: [at(100)] } });
  fireEvent(view, 'touchEnd', { nativeEvent: { ...at(100 + dx), touches: [] } });
}

test('the tile, maze and gem games open, draw and answer', async () => {
  await openAs('layla_n', '/arcade');
  await open('game2048');
  await see(/^Best tile/);

  await open('blockblast');
  await press('Row 1 column 1');
  await press('Share this score');
  const [{ name }] = await until(() => device.offered[0] && device.offered);
  await settle();
  // The app that was chosen may read it only now.
  expect(files.exists(files.cache + name)).toBe(true);

  await open('pacman');
  await swipe('Maze, swipe to turn', -40);
  await see('Tap to pause');

  await open('flow');
  await see(/^Shooter/);
  fireEvent.press(screen.getAllByLabelText(/^Shooter/)[0]);
  await see('Share this score');

  await open('candy');
  await see('Moves 25');
});

test('whoever comes back to a game goes on flagging, taking notes or at double speed', async () => {
  await openAs('layla_n', '/arcade');
  const choices = { minesweeper: 'Flag', sudoku: 'Notes', loop: '2× speed', flow: '2× speed' };
  for (const [game, name] of Object.entries(choices)) {
    await open(game);
    await press(name);
    await press('Back');
    await go(`/arcade/solo/${game}`);
    await see(name);
    // getByRole throws when nothing matches, so this line is the check that the choice is still
    // switched on, and not merely shown.
    screen.getByRole('button', { name, selected: true });
  }
});

test('whoever comes to a game anew, plays on and goes back to where it lay before finds it as they left it', async () => {
  await openAs('layla_n', '/arcade');
  await open('minesweeper');
  await go('/arcade');
  await go('/arcade/solo/minesweeper');
  await press('Flag');
  await press('Hidden 1');
  // Two steps back, past the newer game screen and then the arcade, reach the minesweeper screen
  // that was opened first. It has to show the flag set on the newer one.
  for (const _ of ['game', 'arcade']) {
    router.back();
    await settle();
  }
  await see('Flag 1');
  screen.getByRole('button', { name: 'Flag', selected: true });
});

test('a game of 2048 that was left is there again, counts once, and gives way only when asked', async () => {
  // Each new tile is a 4 in the first free cell.
  jest.spyOn(Math, 'random').mockReturnValue(0.01);
  await openAs('layla_n', '/arcade');
  // Waits for the number itself, so a score that is still being updated does not fail the test.
  const showsScore = (score: number) =>
    until(() => screen.getByTestId('solo-score').props.children === score, `the score ${score}`);
  await open('game2048');
  await press('New game');
  // The game starts with two 4s side by side in the top row. Moving left joins them into an 8,
  // which scores 8.
  await swipe('2048 board, swipe to move', -40);
  await showsScore(8);
  device.offline = true;
  setOffline(true);
  await settle();
  // It would move the board.
  expect(shown(/^Offline/)).toBeUndefined();
  await press('Back');
  await see(/^Offline/);
  device.offline = false;
  await go('/arcade/solo/game2048');
  await showsScore(8);
  // Android may end the app from here on, and the next start may be days later.
  await comeToFront(false);
  // Going to the background is what makes the unfinished game count. The check at the end finds 1
  // again, after more moves and a new game.
  await until(() => storedProgress.get().games.game2048?.played === 1, 'the game to count');
  await comeToFront(true);
  await press('Back');

  await go('/arcade/solo/game2048');
  await showsScore(8);
  // The top row is 8 4 _ _ here. Right gives _ _ 8 4 and a new 4 in front, left gives 4 8 4 _ and
  // a new 4 behind, and the second left joins the last two 4s: 8 + 8 = 16.
  for (const dx of [40, -40, -40]) await swipe('2048 board, swipe to move', dx);
  await showsScore(16);
  await press('New game');
  await press('Cancel');
  await showsScore(16);
  // The same words name the button on the board and the one that confirms, so the question has to
  // be there before the second press.
  await press('New game');
  await see('Start a new game?');
  await press('New game');
  await showsScore(0);
  expect((await loadProgress()).games.game2048).toMatchObject({ played: 1 });
});

test('a game is there again although the system has ended the app behind another one', async () => {
  await openAs('layla_n', '/arcade');
  await open('solitaire');
  await press('Stock');
  await see('1 move');
  await comeToFront(false);
  await settle();
  // With the account goes all that is only in memory.
  changeAccount(null);
  await comeToFront(true);
  // A fresh start with the account gone from memory, so the move can come from storage alone.
  await start('/arcade/solo/solitaire');
  await see('1 move');
  // The steps have to be kept along with the cards, or there would be nothing to take back.
  await press('Undo');
  await see('0 moves');
});

test('an earlier level that was left lies there again, and is the one that is marked', async () => {
  await openAs('layla_n', '/arcade');
  // The stored choice is level 3, so coming back to level 1 shows that the later choice has
  // replaced it.
  await storedCampaign('snake').update(() => ({ unlocked: 3, selected: 3, stars: {} }));
  await open('snake');
  await see(/^Stage 3/);
  await press('Level 1');
  await see(/^Stage 1/);
  await press('Back');
  await go('/arcade/solo/snake');
  await see(/^Stage 1/);
  screen.getByRole('button', { name: 'Level 1', selected: true });
});

test("the last flag's bonus is part of the victory that reaches the ranking", async () => {
  const last = platformer.startJumpRun('hard', 4);
  const atTheFlag = { ...last, player: { ...last.player, x: last.flagCol, y: last.flagTopRow + 1 } };
  // Holds for one call: the opened game starts at the flag, while NEW RUN gets a real start at
  // 1-1. The prepared run has to be made before this line, or it would use up the value itself.
  jest.spyOn(platformer, 'startJumpRun').mockReturnValueOnce(atTheFlag);
  await openAs('layla_n', '/arcade');
  await open('jump_run?difficulty=hard');
  await see('ALL 4 WORLDS CLEARED!');
  await press('NEW RUN');
  await see('1-1 · Oasis Plains');
  await press('START');
  await see('PAUSED');

  // A missing or zero best score keeps the wait going. The number shown is then compared with the
  // one the server ranks, so a bonus added too late for either would tell them apart.
  const best = await until(() => screen.getByTestId('solo-best').props.children);
  expect(best).toBeGreaterThan(1000);
  expect(await request('/api/mobile/arcade/leaderboard?game=jump_run&difficulty=hard')).toMatchObject({
    myBest: best,
  });
});

test('a game stands still under the notification shade', async () => {
  await openAs('layla_n', '/arcade');
  await open('jump_run');
  await until(() => !screen.queryByText('PAUSED'));
  pullShade(true);
  await see('PAUSED');
  pullShade(false);
  // With the shade gone the game still waits for its player, so the test has to press before it
  // looks for play to go on.
  await press('RESUME');
  await until(() => !screen.queryByText('PAUSED'));
});
