/*
 * Runs the scroll-following hook against a small imitation of a phone's list, without rendering.
 * The imitation moves its view, queues the scroll event and delivers it late, so the hook has to
 * cope with outdated positions.
 */
import type { ScrollView } from 'react-native';
import { expect, test, vi } from 'vitest';
import { useNewestInSight } from './newestInSight';

// A plain object in place of a ref lets the hook be called outside a component.
vi.mock('react', () => ({ useRef: <Value>(current: Value) => ({ current }) }));

/** A list of messages on a phone, which tells of a movement only when the next one has come. */
function usePhone() {
  const { list, follow, scrolling } = useNewestInSight();
  const view = { top: 0, height: 600, content: 0 };
  const untold: (() => void)[] = [];
  function moveTo(wanted: number) {
    // Keeps the view within its content, so scrollToEnd can ask for infinity and land at the
    // bottom.
    view.top = Math.max(0, Math.min(wanted, view.content - view.height));
    const nativeEvent = {
      contentOffset: { y: view.top },
      contentSize: { height: view.content },
      layoutMeasurement: { height: view.height },
    };
    untold.push(() => scrolling.onScroll({ nativeEvent } as Parameters<typeof scrolling.onScroll>[0]));
    // The newest event stays queued; only the one before it is told.
    if (untold.length > 1) untold.shift()!();
  }
  list.current = {
    scrollToEnd: () => moveTo(Number.POSITIVE_INFINITY),
    scrollTo: ({ y }: { y: number }) => moveTo(y),
  } as ScrollView;
  return {
    follow,
    scrollTo: moveTo,
    add(height: number) {
      view.content += height;
      scrolling.onContentSizeChange();
    },
    resize(height: number) {
      view.height = height;
      scrolling.onLayout({ nativeEvent: { layout: { height } } } as Parameters<typeof scrolling.onLayout>[0]);
    },
    below: () => view.content - view.top - view.height,
  };
}

test('the newest message stays in sight while the keyboard rises step by step, and so does the next one', () => {
  const phone = usePhone();
  phone.resize(600);
  phone.add(2000);
  // Five steps: 540, 480, 420, 360 and 300.
  for (let height = 540; height >= 300; height -= 60) phone.resize(height);
  expect(phone.below()).toBe(0);
  phone.add(100);
  expect(phone.below()).toBe(0);
});

test('whoever reads further up stays there until they write themselves', () => {
  const phone = usePhone();
  phone.resize(600);
  phone.add(2000);
  phone.scrollTo(700);
  // This second movement delivers the event of the first, from which the hook learns that the
  // reader has left the bottom.
  phone.scrollTo(690);
  phone.add(100);
  // 2100 of content less 690 above and 600 in view.
  expect(phone.below()).toBe(810);
  phone.follow();
  phone.add(100);
  expect(phone.below()).toBe(0);
});
