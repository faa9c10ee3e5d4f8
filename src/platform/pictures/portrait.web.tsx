import { pageClass } from '../views/pageClass';
import { useMissing } from './missing';
import { type PortraitProps, portraitBox } from './portraitTypes';

/** Newer browsers draw the squircle itself. */
let bends: boolean | undefined;

function corners(diagonal: number, radius: number): string {
  bends ??= CSS.supports('corner-shape', 'superellipse(1.5)');
  if (!bends) return `border-radius:${radius}px`;
  const bend = Math.log2(Math.log(0.5) / Math.log(1 - 2 * diagonal));
  return `border-radius:50%;corner-shape:superellipse(${bend.toFixed(3)})`;
}

/** A picture in the app's own rounded square, with a line around it: one element of the page. */
export function Portrait({ label, size, curve, picture, ground, line, children }: PortraitProps) {
  const [isMissing, onError] = useMissing(picture);
  const { margin, side, border, radius, diagonal } = portraitBox({ size, curve, line });
  const fill = typeof ground === 'string' ? ground : `linear-gradient(${ground.join()})`;
  const look = pageClass(
    'box-sizing:border-box;flex-shrink:0;display:flex;align-items:center;justify-content:center;object-fit:cover;' +
      `margin:${margin}px;width:${side}px;height:${side}px;${corners(diagonal, radius)};` +
      `border:${border}px solid ${line.color};background:${fill}`,
  );
  return picture && !isMissing ? (
    <img
      alt={label}
      src={picture}
      draggable={false}
      onError={onError}
      className={look}
      // While it loads, Firefox writes the name there.
      style={{ color: 'transparent' }}
    />
  ) : (
    <div {...(label !== '' && { role: 'img', 'aria-label': label })} className={look}>
      {children}
    </div>
  );
}
