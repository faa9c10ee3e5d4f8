/** An event handler may pass what it likes to a work that takes no key. */
const keyOf = ([key]: unknown[]) => (typeof key === 'string' ? key : '');

/**
 * Makes a work that runs once at a time, or once for each key: whoever asks for it meanwhile joins the run that is under
 * way. That one may know nothing of what has changed since it began, so `afresh` lets another one follow it, which all
 * who wait for that share.
 */
export function joined<Args extends unknown[], Answer>(work: (...args: Args) => Promise<Answer>) {
  const running = new Map<string, Promise<Answer>>();
  const following = new Map<string, Promise<Answer>>();

  function join(...args: Args): Promise<Answer> {
    const key = keyOf(args);
    const run = running.get(key) ?? work(...args).finally(() => running.delete(key));
    running.set(key, run);
    return run;
  }

  function afresh(...args: Args): Promise<Answer> {
    const key = keyOf(args);
    const before = running.get(key);
    if (!before) return join(...args);
    const begin = () => {
      following.delete(key);
      return join(...args);
    };
    const run = following.get(key) ?? before.then(begin, begin);
    following.set(key, run);
    return run;
  }

  return Object.assign(join, { afresh });
}
