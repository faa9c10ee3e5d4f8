import { useAction } from '@/core/action';
import type { RemoteData } from '@/core/data/remote';
import { isRefusal } from '@/core/failure';

/** Tells the server something, and shows what holds afterwards. */
export function useTelling({ reload, refresh }: RemoteData<unknown>) {
  const { busy, error, run, setError } = useAction();
  const tell = (work: () => Promise<unknown>, fallback: string) =>
    run(
      async () => {
        await work().catch((failure) => {
          // Another device was faster, or the answer to an earlier try was lost.
          if (isRefusal(failure)) void refresh();
          throw failure;
        });
        await reload();
      },
      { fallback },
    );
  return { busy, error, setError, tell };
}
