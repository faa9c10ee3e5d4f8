import type { Store } from '@/platform/system/store';

// The device layer keeps state too and imports nothing above it, so the store is made there.
export { createStore, type Store } from '@/platform/system/store';

/** Ends once `holds` says yes of a store's value: at once, or after a change. */
export async function until<T>({ get, subscribe }: Store<T>, holds: (value: T) => boolean): Promise<void> {
  while (!holds(get())) {
    await new Promise<void>((resolve) => {
      const stop = subscribe(() => {
        stop();
        resolve();
      });
    });
  }
}
