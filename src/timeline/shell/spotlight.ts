import type { WindowRect } from '../feedRow';

/** The window, and how far its safe area lies from its upper and lower edge. */
export interface TourRoom {
  width: number;
  height: number;
  top: number;
  bottom: number;
}

const MARGIN = 6;
const EDGE = 4;
const RADIUS = 14;

/** Where the light falls for a target measured in the window; nowhere when the target cannot be seen. */
export function spotlightOn(
  target: WindowRect,
  shell: { x: number; y: number },
  room: TourRoom,
): WindowRect | undefined {
  if (target.width <= 0 || target.height <= 0) return undefined;
  if (target.y + target.height <= shell.y || target.y > shell.y + room.height) return undefined;
  const x = Math.max(EDGE, target.x - shell.x - MARGIN);
  const y = Math.max(room.top, target.y - shell.y - MARGIN);
  return {
    x,
    y,
    width: Math.max(0, Math.min(room.width - x - EDGE, target.width + 2 * MARGIN)),
    height: Math.max(0, Math.min(room.height - y - room.bottom, target.height + 2 * MARGIN)),
  };
}

/** The card stands beside the light, where there is more room. */
export function cardPlace(light: WindowRect | undefined, { width, height, top, bottom }: TourRoom) {
  const cardWidth = Math.min(360, width - 32);
  const across = { width: cardWidth, left: (width - cardWidth) / 2 };
  if (!light) {
    return { ...across, top: Math.max(top + 20, 0.3 * height), maxHeight: Math.max(150, 0.62 * height) };
  }
  const end = light.y + light.height;
  return end < height / 2
    ? { ...across, top: end + 16, maxHeight: Math.max(150, height - end - bottom - 32) }
    : { ...across, bottom: height - light.y + 16, maxHeight: Math.max(150, light.y - top - 32) };
}

/** A rectangle with the light's rounded shape in it, to be filled by the even-odd rule. */
export function spotlightPath(width: number, height: number, light?: WindowRect): string {
  const whole = width ? `M0 0H${width}V${height}H0Z` : '';
  if (!light) return whole;
  const r = Math.min(RADIUS, light.width / 2, light.height / 2);
  const arc = (x: number, y: number) => `a${r} ${r} 0 0 1 ${x * r} ${y * r}`;
  return (
    `${whole}M${light.x + r} ${light.y}h${light.width - 2 * r}${arc(1, 1)}v${light.height - 2 * r}${arc(-1, 1)}` +
    `h${2 * r - light.width}${arc(-1, -1)}v${2 * r - light.height}${arc(1, -1)}Z`
  );
}
