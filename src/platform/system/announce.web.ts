/** Long enough to be heard. Later nobody is to come upon it there, least of all another account. */
const HEARD_MS = 10_000;

/**
 * It stands before there is anything to say: words that come along with such a region may go unheard. And it stands beside
 * the body, all of which is out of a screen reader's reach while a dialog lies over it.
 */
function makeRegion() {
  const host = document.documentElement.appendChild(document.createElement('div'));
  host.style.cssText = 'position:fixed;clip-path:inset(50%)';
  // Closed, as these words are no text of the page.
  const region = host.attachShadow({ mode: 'closed' }).appendChild(document.createElement('div'));
  region.ariaLive = 'polite';
  return region;
}

const region = makeRegion();

export function announce(text: string): void {
  // Each in its own element: only what is new is said, also when it says the same again.
  const words = region.appendChild(document.createElement('p'));
  words.textContent = text;
  setTimeout(() => words.remove(), HEARD_MS);
}
