/*
 * Walks through the hidden lounge as a signed-in user, from the long press that opens it to the
 * terminal command that leaves it. The steps build on each other, as the login must succeed before
 * the feed and its terminal can be reached.
 */
import { fireEvent } from '@testing-library/react-native';
import { PASSWORD } from '../server';
import { openAs, press, screen, see, settle, type, until } from './phone';

/**
 * Submits as the keyboard's enter key would, then lets what follows settle, so that the next line
 * meets the new screen.
 */
async function enter(text: string, field = 'Command') {
  await type(field, text);
  fireEvent(await see(field), 'submitEditing');
  await settle();
}

test('the lounge opens on a long press, with its feed, its shell and both rains', async () => {
  await openAs('tariq_b');
  fireEvent(await see('Timeline'), 'longPress');
  await enter('login');
  await enter('tariq_b', 'Username');
  await enter(PASSWORD, 'Password');
  await see('Rank root');
  await press('2 replies');
  await press('[+ reply]');
  await type('Reply', 'Good one');
  await press('[send]');
  await see('3 replies');

  await press('Open terminal');
  await enter('whoami');
  await see(/\[root\] · 520 pts/);
  await enter('matrix');
  await press('Falling code. Tap to close.');
  await enter('exit');
  await until(() => screen.queryByText('zemb terminal') === null);
});
