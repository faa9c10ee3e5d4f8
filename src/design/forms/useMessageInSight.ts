import { useEffect, useRef } from 'react';
import type { ScrollView } from 'react-native';

/** The ref of a scrolling form whose message stands at its start or its end: a new message is brought into sight. */
export function useMessageInSight(message: string | null | undefined, place: 'start' | 'end') {
  const form = useRef<ScrollView>(null);
  useEffect(() => {
    if (!message) return;
    // By the next frame the message has made the form longer.
    const frame = requestAnimationFrame(() =>
      place === 'end' ? form.current?.scrollToEnd() : form.current?.scrollTo({ y: 0 }),
    );
    return () => cancelAnimationFrame(frame);
  }, [message, place]);
  return form;
}
