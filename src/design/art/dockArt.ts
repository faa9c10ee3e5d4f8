/** The dock's drawings. "INK" stands wherever a drawing's colour goes. */
const drawing = (shapes: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" width="24" height="24" fill="none" stroke="INK" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round">${shapes}</svg>`;

/**
 * Outline and inner strokes are separate drawings on the same 24-unit grid, so they line up when
 * one is laid over the other. Each still holds the word "INK" as its stroke, which is no colour:
 * it has to be replaced before the SVG is drawn. Shapes are stroked and not filled, unless a path
 * says otherwise.
 */
export const dockArt = {
  timelineOutline: drawing(
    '<path d="M3 10C3 4.7 5.7 2 11 2h2c5.3 0 8 2.7 8 8v4c0 5.3-2.7 8-8 8h-2c-5.3 0-8-2.7-8-8z"/>',
  ),
  timelineDetail: drawing('<path d="M8 8h8M8 12h8M8 16h5"/>'),
  inboxBubble: drawing(
    '<path d="M7.5 2h9C19.6 2 22 4.4 22 7.5v6c0 3.1-2.4 5.5-5.5 5.5h-2.1L12 21.8 9.6 19H7.5C4.4 19 2 16.6 2 13.5v-6C2 4.4 4.4 2 7.5 2z"/>',
  ),
  inboxHeartLine: drawing(
    '<path d="M12 14.85c-1.4-.9-4.5-2.9-4.5-5.45 0-1.45 1-2.45 2.25-2.45.95 0 1.75.5 2.25 1.4.5-.9 1.3-1.4 2.25-1.4 1.25 0 2.25 1 2.25 2.45 0 2.55-3.1 4.55-4.5 5.45z"/>',
  ),
  watchDeskOutline: drawing('<path d="M2 12C2 4.5 4.5 2 12 2s10 2.5 10 10-2.5 10-10 10S2 19.5 2 12z"/>'),
  watchDeskDetail: drawing(
    '<path stroke-linecap="butt" d="M2.9 8h18.2M7 8l2.5-4.85M13.6 8l2.4-4.6"/><path d="M10.3 12.4v4.2c0 .7.7 1.1 1.3.7l3.2-2.1c.5-.3.5-1.1 0-1.4l-3.2-2.1c-.6-.4-1.3 0-1.3.7z"/>',
  ),
};
