/** Of a browser's six connections to a server, the others are for what is read meanwhile. */
const AT_ONCE = 2;

let loading = 0;
/** What begins to load each photo, in the order in which they were drawn. */
const waiting = new Set<() => void>();
/** The browser still has these, so they need no connection. */
const seen = new Set<string>();

function loadNext() {
  const [next] = waiting;
  if (!next || loading >= AT_ONCE) return;
  waiting.delete(next);
  next();
}

/** Loads a photo once few others are on their way. What it gives ends that, or the rest would still come unseen. */
export function loadInTurn(image: HTMLImageElement, address: string): () => void {
  const begin = () => {
    image.src = address;
  };
  if (seen.has(address)) {
    begin();
    return () => {};
  }
  let isLoading = false;
  const end = () => {
    waiting.delete(start);
    image.removeEventListener('load', arrived);
    image.removeEventListener('error', end);
    if (!isLoading) return;
    isLoading = false;
    loading -= 1;
    loadNext();
  };
  const arrived = () => {
    seen.add(address);
    end();
  };
  const start = () => {
    isLoading = true;
    loading += 1;
    begin();
  };
  image.addEventListener('load', arrived);
  image.addEventListener('error', end);
  waiting.add(start);
  loadNext();
  return () => {
    if (!seen.has(address)) image.removeAttribute('src');
    end();
  };
}
