/*
 * Opens seven puzzle games one after the other and gives most of them a single press, whose result
 * has to be readable on the screen.
 */
import { go, openAs, press, see } from './phone';

test('the card, number and block games open, draw and answer a press', async () => {
  await openAs('layla_n', '/arcade');
  const open = async (game: string) => {
    await go(`/arcade/solo/${game}`);
    await press("Got it, let's play");
  };

  await open('solitaire');
  await press('Stock');
  await see('1 move');

  await open('snake');
  await see('Swipe to start');

  await open('minesweeper');
  // Flag changes what a press on a cell does: cell 1 is marked instead of opened, and its label
  // turns from 'Hidden 1' to 'Flag 1'.
  await press('Flag');
  await press('Hidden 1');
  await see('Flag 1');

  await open('loop');
  await press('Valve 1');
  await see('Valve 0');

  await open('sudoku');
  await press('Auto');
  await press('Hint (3)');
  await see('Hint (2)');

  await open('triple');
  await press('Shuffle 2');
  await see('Shuffle 1');

  await open('tetris');
  await press('Hard drop');
  await press('Pause');
  await see('Start');
});
