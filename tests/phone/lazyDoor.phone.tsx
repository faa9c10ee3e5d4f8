/*
 * Checks that a lazily loaded component outlives a failed download, by counting the loads and
 * looking at what is drawn meanwhile.
 */
import { render } from '@testing-library/react-native';
import { lazyDoor } from '@/core/shell/lazyDoor';
import { Text } from '@/design/Text';
import { screen, see } from './phone';

const Hello = ({ name }: { name: string }) => <Text>Hello, {name}</Text>;

test('a piece behind a door arrives after a failed download, and is there at once from then on', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementationOnce(() => {});
  // The first call is refused and later ones succeed, so the fallback shows until a second attempt
  // brings the piece.
  const load = jest.fn(async () => ({ Hello })).mockRejectedValueOnce(new Error('No connection.'));
  const Piece = lazyDoor(load).piece('Hello', <Text>Soon</Text>);

  render(<Piece name="Noura" />);
  expect(screen.queryByText('Soon')).not.toBeNull();
  await see('Hello, Noura');
  render(<Piece name="Omar" />);
  expect(screen.queryByText('Hello, Omar')).not.toBeNull();
  // One failed load and one good one: Omar's piece is drawn without a third, and without waiting.
  expect(load).toHaveBeenCalledTimes(2);
  warn.mockRestore();
});
