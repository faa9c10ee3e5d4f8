/**
 * Reports presses, repeats and releases of the asked-for keys until the returned function is
 * called; `held` remembers which are down, so that keyup, blur and the stop give one 'up' for
 * each.
 */
export type KeyListener = (key: string, change: 'down' | 'repeat' | 'up') => void;

/** By its place, so that a letter or digit counts under an Arabic layout too. */
const nameOf = ({ code, key }: KeyboardEvent) => /^(?:Key|Digit)(.)$/.exec(code)?.[1].toLowerCase() ?? key;

export function watchKeys(keys: readonly string[], listener: KeyListener): () => void {
  const held = new Set<string>();
  const release = (key: string) => {
    // A keyup for a key that was not asked for, or that blur has already released, finds nothing
    // to delete and stays silent.
    if (held.delete(key)) listener(key, 'up');
  };

  function press(event: KeyboardEvent) {
    const key = nameOf(event);
    const forOthers = event.ctrlKey || event.metaKey || event.altKey;
    if (!keys.includes(key) || forOthers) return;
    if ((event.target as Element).closest('input, textarea, [aria-modal]')) return;
    event.preventDefault();
    held.add(key);
    listener(key, event.repeat ? 'repeat' : 'down');
  }

  const listening = new AbortController();
  // Heard first, or the page would scroll.
  const options = { signal: listening.signal, capture: true };
  // After the window loses focus, the keyup goes elsewhere, and the key would count as held on.
  const releaseAll = () => held.forEach(release);
  addEventListener('keydown', press, options);
  addEventListener('keyup', (event) => release(nameOf(event)), options);
  addEventListener('blur', releaseAll, { signal: listening.signal });
  return () => {
    listening.abort();
    // The listener can still be called here, with 'up' for what is held.
    releaseAll();
  };
}
