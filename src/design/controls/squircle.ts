/** Two decimals, halves up, no trailing zeros. */
const round = (length: number) => `${Math.floor(length * 100 + 0.5 + 1e-9) / 100}`;

/** The outline of a squircle: four arcs through the middles of the box's edges. */
export function squirclePath(width: number, height: number, curve = 0.125): string {
  const point = (x: number, y: number) => `${round(x * width)} ${round(y * height)}`;
  const near = curve;
  const far = 1 - curve;
  return [
    `M${point(0, 0.5)}`,
    `C${point(0, near)} ${point(near, 0)} ${point(0.5, 0)}`,
    `C${point(far, 0)} ${point(1, near)} ${point(1, 0.5)}`,
    `C${point(1, far)} ${point(far, 1)} ${point(0.5, 1)}`,
    `C${point(near, 1)} ${point(0, far)} ${point(0, 0.5)}`,
    'Z',
  ].join(' ');
}
