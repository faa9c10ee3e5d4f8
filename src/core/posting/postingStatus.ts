import { sameAccount } from '@/core/account';
import { uncovered } from '@/core/shell/covers';
import { createStore, until } from '@/core/store';
import { copy, inReadersLanguage } from '@/design/readersLanguage';
import { createQueue } from '@/platform/queue';
import { inFront } from '@/platform/system/inFront';

export type PostingPillState =
  | { kind: 'hidden' }
  | { kind: 'working'; label: string }
  | { kind: 'sent'; id: number; label: string }
  | { kind: 'failed'; id: number; message: string };

/** What the sender of one post holds. It goes inert once a newer post takes the pill or the pill hides. */
export interface PostingStatusHandle {
  update(label: string): void;
  markSent(label?: string): void;
  markFailed(message?: string): void;
  dismiss(): void;
}

const SENT_TIME = 1900;
const FAILED_TIME = 3600;

const pill = createStore<PostingPillState>({ kind: 'hidden' });
let counter = 0;
let hiding: ReturnType<typeof setTimeout> | undefined;

function hide(id: number): void {
  if (counter !== id) return;
  counter += 1;
  clearTimeout(hiding);
  pill.set({ kind: 'hidden' });
}

function begin(label: string): PostingStatusHandle {
  counter += 1;
  const id = counter;
  clearTimeout(hiding);
  pill.set({ kind: 'working', label });
  const working = () => counter === id && pill.get().kind === 'working';
  const end = (state: PostingPillState, shownFor: number) => {
    if (!working()) return;
    pill.set(state);
    hiding = setTimeout(hide, shownFor, id);
  };
  return {
    update(next) {
      if (working()) pill.set({ kind: 'working', label: next });
    },
    markSent: (next = 'Your thought was shared') => end({ kind: 'sent', id, label: next }, SENT_TIME),
    markFailed: (message = "Couldn't share right now.") => end({ kind: 'failed', id, message }, FAILED_TIME),
    dismiss: () => hide(id),
  };
}

const isFree = () => pill.get().kind === 'hidden';

const inTurn = createQueue();
/** The failures that are not told yet. Several of the same kind, as without a connection, are told once. */
const untold = new Set<string>();

/** Shows how the newest post sent in the background fares. */
export const postingStatus = {
  begin,
  state: pill.get,
  use: pill.use,
  /**
   * For a small failure whose own place is out of sight. The news of a post and of other failures goes before it. It
   * waits for the reader, and for what lies over the app, such as a Poof, to close: it would show underneath.
   */
  tellFailure(message: string): void {
    const state = pill.get();
    if (untold.has(message) || (state.kind === 'failed' && state.message === message)) return;
    untold.add(message);
    const isSameAccount = sameAccount();
    void inTurn(async () => {
      do {
        await until(pill, isFree);
        await uncovered();
        await inFront();
      } while (!isFree());
      untold.delete(message);
      if (isSameAccount()) begin(message).markFailed(message);
    });
  },
  /** For what failed once its reader had gone on, who would take it for done: somebody blocked, a message taken back. */
  tellUndone(message: string): void {
    const values = { message: inReadersLanguage(message) };
    postingStatus.tellFailure(copy("That didn't work. {message}", 'ما ضبط. {message}', values));
  },
  /** A tap puts a told outcome away. */
  tap(): void {
    const state = pill.get();
    if (state.kind === 'sent' || state.kind === 'failed') hide(state.id);
  },
};
