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
const audience = channel<[]>();
const removed = channel<[postId: string]>();

/** A post was published. */
export const onPosted = posted.on;
export const announcePosted = posted.announce;

/** Friends, blocks, mutes or the inner circle changed, and with them what the viewer sees. */
export const onAudienceChanged = audience.on;
export const announceAudienceChanged = audience.announce;

export const onRemoved = removed.on;
export const announceRemoved = removed.announce;
