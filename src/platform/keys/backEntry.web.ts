// No page can refuse the browser's Back. So while the app wants to hear it, the history holds the current address
// twice, and Back only steps off the spare entry. The router counts entries and must never learn of that one.

import { createRecent } from '../system/recent';

/** No browser's history is longer. */
const MOST_ENTRIES = 100;

interface Entry {
  /** The router's name for the entry; a spare has the name of the one it doubles. */
  id?: string;
  spare?: boolean;
}

export interface BackListener {
  wanted(): boolean;
  /** True when the press was used up. */
  pressed(): boolean;
}

/** Starts to listen, which must be before the router does. Gives the function to call when Back becomes wanted. */
export function hearBrowserBack({ wanted, pressed }: BackListener): () => void {
  const push = history.pushState.bind(history);
  const replace = history.replaceState.bind(history);
  const go = history.go.bind(history);
  const here = (): Entry => history.state ?? {};
  /** By name: the router changes the address of only one of the two, the current one. */
  const addresses = createRecent<string>(MOST_ENTRIES);

  let last = here();
  let spareAhead = false;
  let travelling: 'for the router' | boolean = false;
  /** The browser has just led the reader here: a spare would now take their Forward from them. */
  let untouched = false;
  /** What the router has written before it arrived. */
  let early: Parameters<History['replaceState']> | undefined;

  function keepSpare() {
    if (travelling || last.spare || !wanted()) return;
    if (spareAhead) {
      // Browsers skip a page's entries once it adds one right after Back, taking it for a trap.
      travelling = true;
      go(1);
    } else if (!untouched) {
      push({ ...history.state, spare: true }, '');
      last = here();
    }
  }

  /** Waits until what closes has closed, and the router has made its own move. */
  const keepSpareSoon = () => void setTimeout(keepSpare, 50);

  history.pushState = (...entry) => {
    (last.spare ? replace : push)(...entry);
    last = here();
    spareAhead = travelling = untouched = false;
    early = undefined;
    keepSpareSoon();
  };
  history.replaceState = (state, title, address) => {
    replace({ ...state, spare: last.spare }, title, address);
    last = here();
    if (last.id) addresses.set(last.id, location.href);
    if (travelling === 'for the router') early = [state, title, address];
  };
  history.go = (steps = 0) => {
    travelling = 'for the router';
    go(last.spare && steps < 0 ? steps - 1 : steps);
  };

  window.addEventListener('popstate', (event) => {
    const left = last;
    const written = early;
    if (written) replace(...written);
    last = here();
    untouched = travelling !== 'for the router' && left.id !== last.id;
    travelling = spareAhead = false;
    early = undefined;
    keepSpareSoon();
    // The router waits 100 ms for this, which Firefox exceeds on a busy device. It would take it for the reader's own
    // Back, and open again what has just been left.
    if (written) return event.stopImmediatePropagation();
    const address = last.id && addresses.get(last.id);
    if (address) replace(history.state, '', address);
    if (left.id !== last.id || !left.spare === !last.spare) return;

    event.stopImmediatePropagation();
    if (last.spare) return;
    // A spare stays when its dialog is closed by hand: Back then goes on to where it would have gone.
    spareAhead = pressed();
    if (!spareAhead) history.back();
  });
  const touched = () => {
    if (untouched) keepSpareSoon();
    untouched = false;
  };
  // What a long press opens comes before any click.
  window.addEventListener('pointerdown', touched, true);
  // Alt and an arrow is the browser's Forward.
  window.addEventListener('keydown', ({ altKey, metaKey }) => altKey || metaKey || touched(), true);
  return keepSpare;
}
