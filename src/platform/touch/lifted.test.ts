/*
 * Plays touches on bare event targets against a faked clock, to see when a postponed scroll runs.
 */
import { expect, test, vi } from 'vitest';
import { HEEDS_FINGERS, whenLifted } from './lifted';

test('the app scrolls once the last finger is lifted, also from a card that has left the page meanwhile', () => {
  vi.useFakeTimers();
  const [card, other] = [new EventTarget(), new EventTarget()];
  const scroll = vi.fn();
  for (const target of [card, other, card])
    HEEDS_FINGERS.onTouchStart?.({ nativeEvent: { target } } as never);
  whenLifted(scroll);
  const lift = (from: EventTarget, fingersLeft: number) => {
    // Only the array's length matters. Running the timers passes the wait inside `lift`, so a
    // scroll that came too early would be noticed.
    from.dispatchEvent(Object.assign(new Event('touchend'), { touches: Array(fingersLeft) }));
    vi.runAllTimers();
  };
  lift(card, 2);
  lift(other, 1);
  expect(scroll).not.toHaveBeenCalled();
  lift(card, 0);
  expect(scroll).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
