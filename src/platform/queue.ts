/** Makes a function that runs works one after another, each once the one before has ended, well or badly. */
export function createQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return <Answer>(work: () => Promise<Answer>): Promise<Answer> => {
    const done = last.then(work);
    last = done.catch(() => {});
    return done;
  };
}
