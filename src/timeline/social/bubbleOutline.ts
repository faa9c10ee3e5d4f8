/** A corner of a bubble's outline; `r` rounds it. */
export interface BubbleCorner {
  x: number;
  y: number;
  r: number;
}

export interface BubbleSpec {
  /** The body, without its pointer. */
  w: number;
  h: number;
  /** The pointer sits on the leading edge, else on the top edge. */
  lead: boolean;
  /** Where along that edge the pointer's centre should sit. */
  off: number;
  /** How far the pointer sticks out. */
  d: number;
  r: number;
  /** The pointer's angle at its tip, in degrees. */
  ang: number;
  tip: number;
  base: number;
}

export interface BubbleOutline {
  pts: BubbleCorner[];
  W: number;
  H: number;
  /** The pointer's centre, kept between `lo` and `hi` so that it never runs into a corner. */
  off: number;
  lo: number;
  hi: number;
}

export function geometry({ w, h, lead, off, d, r, ang, tip, base }: BubbleSpec): BubbleOutline {
  const edge = lead ? h : w;
  const b = Math.max(0, Math.min(d * Math.tan((ang * Math.PI) / 360), edge / 2 - r));
  const lo = r + b;
  const hi = Math.max(lo, edge - r - b);
  const c = Math.min(Math.max(off, lo), hi);
  const corner = (x: number, y: number, radius: number): BubbleCorner => ({ x, y, r: radius });
  const pts = lead
    ? [
        corner(d, 0, r),
        corner(w + d, 0, r),
        corner(w + d, h, r),
        corner(d, h, r),
        corner(d, c + b, base),
        corner(0, c, tip),
        corner(d, c - b, base),
      ]
    : [
        corner(0, d, r),
        corner(c - b, d, base),
        corner(c, 0, tip),
        corner(c + b, d, base),
        corner(w, d, r),
        corner(w, h + d, r),
        corner(0, h + d, r),
      ];
  return { pts, W: lead ? w + d : w, H: lead ? h : h + d, off: c, lo, hi };
}

const short = (length: number) => `${+length.toFixed(2)}`;
const place = (x: number, y: number) => `${short(x)} ${short(y)}`;

/** The closed outline, cut into one piece for each corner; each begins with a line from the corner before. */
function roundedCorners(points: readonly BubbleCorner[]) {
  const next = (i: number) => (i + 1) % points.length;
  const distance = (a: BubbleCorner, b: BubbleCorner) => Math.hypot(b.x - a.x, b.y - a.y) || 1e-9;
  const corners = points.map((p, i) => {
    const a = points.at(i - 1) as BubbleCorner;
    const b = points[next(i)];
    const toA = distance(p, a);
    const toB = distance(p, b);
    const u1 = { x: (a.x - p.x) / toA, y: (a.y - p.y) / toA };
    const u2 = { x: (b.x - p.x) / toB, y: (b.y - p.y) / toB };
    const half = Math.acos(Math.max(-1, Math.min(1, u1.x * u2.x + u1.y * u2.y))) / 2;
    const clockwise = (p.x - a.x) * (b.y - p.y) - (p.y - a.y) * (b.x - p.x) > 0;
    return { p, u1, u2, half, clockwise, t: p.r > 0 && half > 0.001 ? p.r / Math.tan(half) : 0 };
  });
  // Neighbours that want more room than their edge has share it.
  corners.forEach((corner, i) => {
    const other = corners[next(i)];
    const room = distance(corner.p, other.p) / (corner.t + other.t);
    if (room < 1) {
      corner.t *= room;
      other.t *= room;
    }
  });
  return corners.map(({ p, u1, u2, half, clockwise, t }) => {
    const end = place(p.x + u2.x * t, p.y + u2.y * t);
    if (t < 0.01) return { end, path: ` L${place(p.x, p.y)}` };
    const radius = short(t * Math.tan(half));
    const from = place(p.x + u1.x * t, p.y + u1.y * t);
    return { end, path: ` L${from} A${radius} ${radius} 0 0 ${clockwise ? 1 : 0} ${end}` };
  });
}

/** Path data of a polygon with rounded corners. */
export function roundedPath(points: readonly BubbleCorner[]): string {
  const corners = roundedCorners(points);
  return `M${corners.at(-1)?.end}${corners.map(({ path }) => path).join('')} Z`;
}

export interface PointerPaths {
  /** Its two sides, open towards the body. */
  edge: string;
  /** The pointer with a strip of the body behind it, so that no seam shines through. */
  shape: string;
}

/** Path data of a bubble's pointer alone. */
export function pointerPaths(spec: BubbleSpec): PointerPaths {
  const first = spec.lead ? 4 : 1;
  const edge = roundedCorners(geometry(spec).pts)
    .slice(first, first + 3)
    .map(({ path }) => path)
    .join('')
    .replace(' L', 'M');
  const [x, y] = edge.slice(1).split(' ');
  const behind = short(spec.d + 1);
  return { edge, shape: edge + (spec.lead ? ` H${behind} V${y} Z` : ` V${behind} H${x} Z`) };
}
