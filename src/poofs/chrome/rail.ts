import type { IconName } from '@/design/controls/Icon';
import type { CopyChooser } from '@/design/copy';
import { isFew } from '@/design/sentence';
import { BOOF_VIEW_SECONDS } from '../boof';

export interface PoofTool {
  id: string;
  icon: IconName;
  label: string;
  /** Read in place of the label. */
  accessibilityLabel?: string;
  /** The tool is on or in use: its ring is full. */
  isSet?: boolean;
  /** The share of the ring to colour, from 0 to 1; it wins over `isSet`. */
  arc?: number;
  disabled?: boolean;
  run(): void;
}

/** The rail at its full size, in points. */
const DESIGN = {
  width: 43.4,
  /** The radius by which the tab grows out of the screen's edge. */
  flare: 24.015726495726494,
  corner: 18.37319658119658,
  above: 16.204786324786323,
  below: 11.681435897435898,
  tool: 46.55206837606838,
  gap: 19.469059829059827,
  ring: 27.28,
  track: 3.6140170940170937,
  arc: 1.8652991452991452,
  icon: 10.725470085470084,
  labelGap: 6.2720683760683755,
  /** Room for the toggle, half above the body and half below. */
  allowance: 28.91213675213675,
  label: 10,
  labelBox: 13,
  toggle: 44,
  chevron: 11,
};

export type RailMeasures = typeof DESIGN & { body: number };

/** The rail shrinks, to a little over half, where its tools would not fit the window. */
export function railMeasures(tools: number, windowHeight: number): RailMeasures {
  const { flare, above, below, tool, gap, allowance } = DESIGN;
  const body = 2 * flare + above + below + tools * tool + Math.max(0, tools - 1) * gap;
  const scale = Math.min(1, Math.max(0.56, (windowHeight - 160) / (body + allowance)));
  const scaled = Object.entries({ ...DESIGN, body }).map(([name, length]) => [name, length * scale]);
  return Object.fromEntries(scaled);
}

export function railOutline({ width, body, flare, corner }: RailMeasures): string {
  const hollow = (x: number, y: number) => `A ${flare} ${flare} 0 0 1 ${x} ${y}`;
  const round = (x: number, y: number) => `A ${corner} ${corner} 0 0 0 ${x} ${y}`;
  const bottom = body - flare;
  return [
    `M ${width} 0 ${hollow(width - flare, flare)} H ${corner} ${round(0, flare + corner)}`,
    `V ${bottom - corner} ${round(corner, bottom)} H ${width - flare} ${hollow(width, body)} Z`,
  ].join(' ');
}

/** The value that follows in a list: after the last, or one that is not in it, the first. */
export const following = <Value>(values: readonly Value[], value: Value): Value =>
  values[(values.indexOf(value) + 1) % values.length];

export const poofTimeTool = (
  seconds: number,
  setSeconds: (seconds: number) => void,
  copy: CopyChooser['copy'],
): PoofTool => ({
  id: 'time',
  icon: 'timer-outline',
  label: copy('{seconds}s', '{seconds} ث', { seconds }),
  accessibilityLabel: copy(
    'Viewing time: {seconds} seconds. Tap to change.',
    isFew(seconds) ? 'مدة العرض: {seconds} ثوانٍ. اضغط للتغيير.' : 'مدة العرض: {seconds} ثانية. اضغط للتغيير.',
    { seconds },
  ),
  arc: seconds / Math.max(...BOOF_VIEW_SECONDS),
  run: () => setSeconds(following(BOOF_VIEW_SECONDS, seconds)),
});
