import { isActive, onActiveChange } from '@/platform/system/appState';

type End = () => void;

/** Starts something now and whenever the app comes to the front, and ends it whenever the app leaves. */
export function whileActive(start: () => End | undefined): End {
  let end = isActive() ? start() : undefined;
  const unsubscribe = onActiveChange((active) => {
    end?.();
    end = active ? start() : undefined;
  });
  return () => {
    unsubscribe();
    end?.();
  };
}

/** `wanted` turns false once the polling has ended: ask it before writing an answer. */
export type Poll = (wanted: () => boolean) => unknown;

/**
 * Polls until the returned function is called. Each pause runs from the end of the poll before, so polls never
 * overlap; one that fails is followed by the next like any other.
 */
export function startPolling(poll: Poll, pause: number | (() => number), atOnce = true): End {
  let running = true;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const wait = () => {
    timer = setTimeout(turn, typeof pause === 'number' ? pause : pause());
  };
  async function turn() {
    try {
      await poll(() => running);
    } catch {
      // A poll that has something to say about its failure catches it itself.
    }
    if (running) wait();
  }
  if (atOnce) void turn();
  else wait();
  return () => {
    running = false;
    clearTimeout(timer);
  };
}
