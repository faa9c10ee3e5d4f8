import { Worker } from 'jest-worker';

interface Pool {
  getWorkers(): {
    send(message: unknown[], ...heard: (() => void)[]): void;
    waitForExit(): Promise<void>;
    forceExit(): void;
  }[];
}

/** Jest gives its workers half a second, in which none can hand back the memory of a whole app. */
const PATIENCE = 30_000;
const END = 2;
const heard = () => {};

Worker.prototype.end = async function () {
  const { _workerPool } = this as unknown as { _workerPool: Pool };
  let forceExited = false;
  const ended = _workerPool.getWorkers().map(async (worker) => {
    worker.send([END, false], heard, heard, heard);
    const late = setTimeout(() => {
      forceExited = true;
      worker.forceExit();
    }, PATIENCE);
    await worker.waitForExit();
    clearTimeout(late);
  });
  await Promise.all(ended);
  return { forceExited };
};
