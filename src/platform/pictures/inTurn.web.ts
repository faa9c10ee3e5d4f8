import { onRetry } from './missing';

/** Of a browser's six connections to a server, the others are for what is read meanwhile. */
const AT_ONCE = 2;

/** The addresses of the photos that are on their way. */
const loading = new Set<string>();
/** The photos that wait for their turn, wherever each of them stands, in the order in which they were drawn. */
const waiting = new Map<string, Set<HTMLImageElement>>();
/** The browser still has these, so they need no connection. */
const seen = new Set<string>();

function begin(image: HTMLImageElement, address: string) {
  image.src = address;
  image.style.visibility = '';
}

/** How far a photo lies outside the screen. Behind another screen it has no place. */
function distanceOf(image: HTMLImageElement): number {
  const { top, right, bottom, left, width } = image.getBoundingClientRect();
  return width === 0 ? Number.MAX_VALUE : Math.max(0, top - innerHeight, -bottom, left - innerWidth, -right);
}

/** What is in sight goes first: the newest post arrives over others that wait already, which may take minutes. */
function nextAddress(): string {
  const addresses = [...waiting.keys()];
  if (addresses.length === 1) return addresses[0];
  const distances = [...waiting.values()].map((images) => Math.min(...[...images].map(distanceOf)));
  return addresses[distances.indexOf(Math.min(...distances))];
}

function loadNext() {
  while (waiting.size > 0 && loading.size < AT_ONCE) {
    const address = nextAddress();
    const images = waiting.get(address) ?? [];
    waiting.delete(address);
    loading.add(address);
    for (const image of images) begin(image, address);
  }
}

/** Rows are drawn in any order, and all of them have their places once this runs. */
const plan = () => queueMicrotask(loadNext);

// What was on its way as the line broke may hang for minutes, and would hold up all others.
onRetry(() => {
  loading.clear();
  plan();
});

/** Loads a photo once few others are on their way. What it gives ends that, or the rest would still come unseen. */
export function loadInTurn(image: HTMLImageElement, address: string): () => void {
  const end = () => {
    if (loading.delete(address)) plan();
  };
  const arrived = () => {
    seen.add(address);
    end();
  };
  image.addEventListener('load', arrived);
  image.addEventListener('error', end);
  // A post that is opened shows what the timeline behind it may just be fetching.
  if (seen.has(address) || loading.has(address)) begin(image, address);
  else {
    // The browser draws a frame in place of a picture without an address. One whose address is only renewed stays in sight.
    if (!image.src) image.style.visibility = 'hidden';
    waiting.set(address, new Set(waiting.get(address)).add(image));
    plan();
  }
  return () => {
    image.removeEventListener('load', arrived);
    image.removeEventListener('error', end);
    const images = waiting.get(address);
    images?.delete(image);
    if (images?.size === 0) waiting.delete(address);
    if (seen.has(address)) return;
    image.removeAttribute('src');
    end();
  };
}
