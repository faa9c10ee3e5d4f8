import { squirclePath } from '@/design/controls/squircle';
import { pageClass } from './pageClass';
import type { PortraitProps } from './portraitTypes';

/**
 * The browser moves the edges of a box onto whole pixels, but not its outline: the box reaches past the outline by
 * this much on every side, or the outline would lose a sliver.
 */
const SPARE = 1;

function squircle(side: number, curve: number): string {
  const box = side + 2 * SPARE;
  const outline = squirclePath(side, side, curve).replace(/[\d.]+/g, (place) => `${+place + SPARE}`);
  return `box-sizing:border-box;width:${box}px;height:${box}px;clip-path:path("${outline}");`;
}

/** Two plain elements: the outer one shows as the line around the inner one. */
export function Portrait({ label, size, curve, picture, ground, line, children }: PortraitProps) {
  const gap = Math.max(0, line.inset - line.width / 2);
  const rim = line.width > 0 ? Math.min(line.width, line.inset + line.width / 2) : 0;
  const side = size - 2 * gap;
  const fill = typeof ground === 'string' ? ground : `linear-gradient(${ground.join()})`;
  const frame = pageClass(
    `${squircle(side, curve)}flex-shrink:0;margin:${gap - SPARE}px;padding:${rim}px;background:${line.color}`,
  );
  const inside = pageClass(
    `${squircle(side - 2 * rim, curve)}display:flex;align-items:center;justify-content:center;object-fit:cover;background:${fill}`,
  );
  return (
    <div role="img" aria-label={label} className={frame}>
      {picture ? (
        <img alt="" src={picture} draggable={false} className={inside} />
      ) : (
        <div className={inside}>{children}</div>
      )}
    </div>
  );
}
