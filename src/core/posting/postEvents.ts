type Listener<A extends unknown[]> = (...news: A) => void;

/** Tells whoever listens now; nothing is kept for later listeners. */
function channel<A extends unknown[]>() {
  const listeners = new Set<Listener<A>>();
  return {
    on(listener: Listener<A>): () => void {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    announce(...news: A): void {
      for (const listener of [...listeners]) listener(...news);
    },
  };
}

const posted = channel<[]>();
const written = channel<[]>();
const audience = channel<[]>();
const removed = channel<[postId: string]>();

/** A post was published. */
export const onPosted = posted.on;
export const announcePosted = posted.announce;

/** The reader has sent a post off and is back where they were. It may still be on its way. */
export const onWritten = written.on;
export const announceWritten = written.announce;

/** Friends, blocks, mutes or the inner circle changed, and with them what the viewer sees. */
export const onAudienceChanged = audience.on;
export const announceAudienceChanged = audience.announce;

export const onRemoved = removed.on;
export const announceRemoved = removed.announce;
