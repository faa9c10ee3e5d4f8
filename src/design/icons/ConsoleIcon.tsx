/*
 * Draws one of three inline SVG marks, chosen by a console's name. `drawingFor` maps the name to
 * markup, and `ConsoleIcon` hands that markup to `Drawing` with the caller's colour as its ink.
 */
import { Drawing } from '@/platform/views/drawing';

/**
 * Wraps bare paths in a 48 by 48 canvas that has strokes and no fill, so closed shapes stay
 * hollow.
 */
const outline = (paths: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48" fill="none" stroke="INK" stroke-width="2.6" stroke-linecap="round" stroke-linejoin="round">${paths}</svg>`;

const PLAYSTATION = outline(
  '<path d="M18 39V7l10 3.2c4.3 1.4 6.5 4.3 6.5 8.3 0 4.7-2.8 6.5-7.5 4.5v19z"/><path d="M27 14.5V23"/><path d="M13 27.5 7 29.7c-5 1.8-4.3 5.6.5 6.3 2 .3 3.8.1 5.5-.5"/><path d="M32 28.5c4-1.2 8.3-.8 10.3 1 2 1.9.7 3.9-2.3 5L32 37.5"/>',
);
const XBOX = outline(
  '<circle cx="24" cy="24" r="20"/><path d="M13 7.5c4 0 8 2.2 11 5 3-2.8 7-5 11-5"/><path d="M24 12.5C16 18.5 10 27.5 9.8 38M24 12.5c8 6 14 15 14.2 25.5"/>',
);
/**
 * Filled, not stroked, so it can't go through `outline`. The evenodd rule keeps the inner
 * rectangle open as the screen.
 */
const MONITOR = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32" fill="INK">
  <path fill-rule="evenodd" d="M6 2h20a5 5 0 0 1 5 5v12a5 5 0 0 1-5 5H6a5 5 0 0 1-5-5V7a5 5 0 0 1 5-5zm0 2a3 3 0 0 0-3 3v12a3 3 0 0 0 3 3h20a3 3 0 0 0 3-3V7a3 3 0 0 0-3-3z"/>
  <path d="M14 23h4v5h-4z"/><rect x="8" y="28" width="16" height="2" rx="1"/>
</svg>`;

function drawingFor(name: string): string {
  // Lowercasing comes first, so "Xbox One" and "XBOX" both meet the prefix test below.
  const console = name.toLowerCase();
  if (console === 'ps4/5' || console === 'psp' || console.startsWith('playstation')) return PLAYSTATION;
  return console.startsWith('xbox') ? XBOX : MONITOR;
}

export interface ConsoleIconProps {
  name: string;
  size?: number;
  color: string;
}

/** The mark of a game console, or a monitor for players on a computer. */
export const ConsoleIcon = ({ name, size = 15, color }: ConsoleIconProps) => (
  <Drawing xml={drawingFor(name)} ink={color} size={size} />
);
