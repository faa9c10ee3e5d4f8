import { onRetry } from './missing';

/** Of a browser's six connections to a server, the others are for what is read meanwhile. */
const AT_ONCE = 2;

/** The addresses of the photos that are on their way. */
const loading = new Set<string>();
/** What begins to load each photo wherever it stands, in the order in which they were drawn. */
const waiting = new Map<string, Set<() => void>>();
/** The browser still has these, so they need no connection. */
const seen = new Set<string>();

function loadNext() {
  for (const [address, begins] of waiting) {
    if (loading.size >= AT_ONCE) return;
    waiting.delete(address);
    loading.add(address);
    for (const begin of begins) begin();
  }
}

// What was on its way as the line broke may hang for minutes, and would hold up all others.
onRetry(() => {
  loading.clear();
  loadNext();
});

/** Loads a photo once few others are on their way. What it gives ends that, or the rest would still come unseen. */
export function loadInTurn(image: HTMLImageElement, address: string): () => void {
  const begin = () => {
    image.src = address;
  };
  const end = () => {
    if (loading.delete(address)) loadNext();
  };
  const arrived = () => {
    seen.add(address);
    end();
  };
  image.addEventListener('load', arrived);
  image.addEventListener('error', end);
  // A post that is opened shows what the timeline behind it may just be fetching.
  if (seen.has(address) || loading.has(address)) begin();
  else {
    waiting.set(address, new Set(waiting.get(address)).add(begin));
    loadNext();
  }
  return () => {
    image.removeEventListener('load', arrived);
    image.removeEventListener('error', end);
    const begins = waiting.get(address);
    begins?.delete(begin);
    if (begins?.size === 0) waiting.delete(address);
    if (seen.has(address)) return;
    image.removeAttribute('src');
    end();
  };
}
