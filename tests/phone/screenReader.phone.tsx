// What a phone's screen reader is told, and what it can reach.
import { fireEvent, within } from '@testing-library/react-native';
import { router } from 'expo-router';
import { AccessibilityInfo } from 'react-native';
import { postingStatus } from '@/core/posting/postingStatus';
import type { ConversationList } from '@/messages/state/records';
import { go, openAs, press, pressFound, request, screen, see, settle, type, until } from './phone';

type View = typeof screen.root;

/**
 * Climbs through the parents by recursion and lists them nearest first. The view itself is not in
 * the list, and a view without a parent gives an empty one.
 */
const around = (view: View): View[] => (view.parent ? [view.parent, ...around(view.parent)] : []);

const said = jest.mocked(AccessibilityInfo.announceForAccessibility);
// The tests compare the whole list of calls, so words left from the test before would break the
// count and the order.
beforeEach(() => said.mockClear());

test('it hears which screen has come to the front, also on the way back, and what fails meanwhile', async () => {
  await openAs('layla_n', '/settings');
  await go('/settings/appearance');
  router.back();
  await settle();
  await go('/inbox');
  postingStatus.tellFailure('Too late.');
  await settle();
  // The comparison is exact: a screen announced twice, or words out of turn, would fail it.
  // 'Settings' stands here twice because going back has to be heard as well.
  expect(said.mock.calls.flat()).toEqual([
    'Settings',
    'Appearance and language',
    'Settings',
    'Inbox',
    'Too late.',
  ]);
  // It would still stand over the next test.
  postingStatus.tap();
});

test('it hears what has opened over a screen, and when it is back on the timeline', async () => {
  await openAs('layla_n');
  await press('Create a post');
  await press('Close create menu');
  await go('/composer');
  router.back();
  await settle();
  // Closing the menu adds no words of its own: 'Zemba' follows 'Create menu' directly.
  expect(said.mock.calls.flat()).toEqual(['Create menu', 'Zemba', 'Timeline']);
});

test('its own command to unfold something does so', async () => {
  await openAs('layla_n', '/title/show/250');
  const track = await see('Track');
  // Sends the action a screen reader would send instead of a press, so the test fails if the
  // control answers to touch alone.
  fireEvent(track, 'accessibilityAction', { nativeEvent: { actionName: 'expand' } });
  await until(() => track.props.accessibilityState.expanded);
});

test('it hears which episode comes after the one just marked', async () => {
  await openAs('layla_n');
  await press('Vozez Izir');
  await pressFound(() => screen.queryAllByRole('button', { name: 'Mark watched' })[0]);
  // Matches words that begin like "S1 · E2", whichever numbers the next episode has.
  await until(() => said.mock.calls.flat().some((words) => /^S\d+ · E\d+/.test(words)));
});

test('in a chat it says each person once, chooses a message that is but a button, and keeps to an open menu', async () => {
  await openAs('layla_n', '/messages');
  await type('Message PIN', '2468');
  await press('Unlock history');
  await see(/By the blue kiosk/);
  const row = screen.getByRole('button', { name: /By the blue kiosk/ });
  // The row is one button with its own label. A labelled "Sami" inside it would be a second place
  // where the name could be said.
  expect(within(row).queryAllByLabelText('Sami')).toEqual([]);

  const { threads } = await request<ConversationList>('/api/mobile/messages');
  await go(`/chat/${threads[0].id}`);
  const place = await see('Location');
  // Collects the spoken values of everything around the place. A view without one adds an empty
  // list, which flatMap drops, so toContain sees texts alone.
  const spoken = around(place).flatMap(({ props }) => props.accessibilityValue?.text ?? []);
  expect(spoken).toContain('Location');

  await press('Attach');
  // A window of its own hides the chat below.
  expect(around(await see('Live location')).map((view) => String(view.type))).toContain('Modal');
});
