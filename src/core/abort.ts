import { abortOf } from '@/platform/network/abortOf';

export { abortOf };

export function stopIfAborted(signal?: AbortSignal): void {
  if (signal?.aborted) throw abortOf(signal);
}

export interface Deadline {
  signal: AbortSignal;
  /** True when the time ran out before any of the given signals fired. */
  expired(): boolean;
  close(): void;
}

/** One signal that fires with the first of the given signals, or when the time has passed. */
export function deadline(milliseconds: number, ...sources: (AbortSignal | undefined)[]): Deadline {
  const controller = new AbortController();
  const releases: (() => void)[] = [];
  let expired = false;
  const timer = setTimeout(() => {
    if (controller.signal.aborted) return;
    expired = true;
    controller.abort();
  }, milliseconds);
  for (const source of sources) {
    if (!source) continue;
    const follow = () => (controller.abort as (reason?: unknown) => void)(abortOf(source));
    if (source.aborted) follow();
    else {
      source.addEventListener('abort', follow);
      releases.push(() => source.removeEventListener('abort', follow));
    }
  }
  return {
    signal: controller.signal,
    expired: () => expired,
    close() {
      clearTimeout(timer);
      for (const release of releases) release();
    },
  };
}
