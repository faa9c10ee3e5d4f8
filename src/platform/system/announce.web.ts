/** It stands before there is anything to say: words that come along with such a region may go unheard. */
function makeRegion() {
  const host = document.body.appendChild(document.createElement('div'));
  host.style.cssText = 'position:fixed;clip-path:inset(50%)';
  // Closed, as these words are no text of the page.
  const region = host.attachShadow({ mode: 'closed' }).appendChild(document.createElement('div'));
  region.ariaLive = 'polite';
  return region;
}

const region = makeRegion();

export const announce = (text: string): void => region.replaceChildren(text);
