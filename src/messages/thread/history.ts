import type { Store } from '@/core/store';
import { isQuiet } from '../engine/content';
import { kindOf } from './chatMessage';
import type { ThreadState } from './threadStore';

/** Rows that are sure to fill the window. */
export const SCREENFUL = 15;

interface Loading {
  /** Gives the question whether the screen has kept the focus since. */
  sameFocus(): () => boolean;
  /** Answers whether there is more to load behind it. */
  loadOlder(): Promise<boolean>;
}

/** The way back through a chat, page by page. */
export function createHistory(
  { get, patch }: Pick<Store<ThreadState>, 'get' | 'patch'>,
  { sameFocus, loadOlder }: Loading,
) {
  let reaching = false;
  let stopped = false;

  async function loadWhile(wanted: () => boolean) {
    const focused = sameFocus();
    while (focused() && wanted() && (await loadOlder()));
  }

  /** Until it is told to stop, too. */
  async function readWhile(wanted: () => boolean) {
    if (get().reading || !wanted()) return;
    stopped = false;
    patch({ reading: true });
    await loadWhile(() => !stopped && wanted());
    patch({ reading: false });
  }

  const countRows = () => get().messages.filter((message) => !isQuiet(kindOf(message))).length;

  return {
    /** Loads until there are older rows to see, for whole pages may hold only reactions and live updates. */
    async reachBack() {
      if (reaching) return;
      reaching = true;
      const enough = Math.max(SCREENFUL, countRows() + 1);
      await loadWhile(() => countRows() < enough);
      reaching = false;
    },

    readAllHistory: () => readWhile(() => true),

    /** A pinned message lies further back with each day. */
    readBackTo: (messageId: string) => readWhile(() => !get().messages.some(({ id }) => id === messageId)),

    stopReading() {
      stopped = true;
    },
  };
}
