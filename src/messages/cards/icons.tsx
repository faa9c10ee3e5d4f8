/*
 * Line icons for message actions, drawn as SVG paths in a colour the caller gives. They share one
 * pen with round ends and joins; each icon sets its own stroke width.
 */
import { BRAND_RED } from '@/design/icons/Wordmark';
import { Circle, Path, Svg } from '@/platform/views/svg';

export interface LineIconProps {
  color: string;
  size?: number;
}

/**
 * `as const` keeps 'round' and 'none' as literal types; as plain strings they would not fit props
 * that accept certain words.
 */
const pen = (color: string, strokeWidth: number) =>
  ({ fill: 'none', stroke: color, strokeWidth, strokeLinecap: 'round', strokeLinejoin: 'round' }) as const;

const BUBBLE =
  'M14.6 18.2L12 21L9.4 18.2H6.5A3.9 3.9 0 0 1 2.6 14.3V7.2A3.9 3.9 0 0 1 6.5 3.3H17.5A3.9 3.9 0 0 1 21.4 7.2V14.3A3.9 3.9 0 0 1 17.5 18.2Z';

export const CommentIcon = ({ color, size = 19 }: LineIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path d={BUBBLE} {...pen(color, 1.8)} />
    <Circle cx={7.6} cy={10.8} r={1.2} fill={color} />
    <Circle cx={12} cy={10.8} r={1.2} fill={color} />
    <Circle cx={16.4} cy={10.8} r={1.2} fill={color} />
  </Svg>
);

const KEY =
  'M9.4 5H18.2A2.8 2.8 0 0 1 21 7.8V16.2A2.8 2.8 0 0 1 18.2 19H9.4A2.4 2.4 0 0 1 7.6 18.2L3.6 13.2A1.9 1.9 0 0 1 3.6 10.8L7.6 5.8A2.4 2.4 0 0 1 9.4 5Z';

/**
 * The cross is appended to the outline as further subpaths, so both are stroked by one path.
 */
export const DeleteIcon = ({ color, size = 19 }: LineIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path d={`${KEY}M12 9.5L17 14.5M17 9.5L12 14.5`} {...pen(color, 2)} />
  </Svg>
);

const SHEET =
  'M12 6.9H9.2A3.7 3.7 0 0 0 5.5 10.6V16.3A3.7 3.7 0 0 0 9.2 20H14.9A3.7 3.7 0 0 0 18.6 16.3V12.5M8.3 17.2H15.8';
const PEN = 'M11.4 11.7L16.6 5.5A1.8 1.8 0 0 1 19.3 7.8L14 13.7L11.1 14.3ZM15.2 7C15.5 8.1 16.6 9 18.1 8.9';

/**
 * The view box is 25 units wide and starts half a unit higher, so the drawing comes out slightly
 * smaller than on a box of 24.
 */
export const EditIcon = ({ color, size = 19 }: LineIconProps) => (
  <Svg width={size} height={size} viewBox="0 -0.5 25 25">
    <Path d={SHEET + PEN} {...pen(color, 1.75)} />
  </Svg>
);

/**
 * Two open halves: they stop at 14,6 and 10,18, exactly where the tips of the arrows in
 * `RepostIcon` lie. Move one and the other must follow.
 */
const LOOP = 'M6 18H4A1 1 0 0 1 3 17V7A1 1 0 0 1 4 6H14M18 6H20A1 1 0 0 1 21 7V17A1 1 0 0 1 20 18H10';

export const RepostIcon = ({
  color,
  arrowColor = BRAND_RED,
  size = 18,
}: LineIconProps & { arrowColor?: string }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path d={LOOP} {...pen(color, 2)} />
    <Path d="M12 4L14 6L12 8M12 16L10 18L12 20" {...pen(arrowColor, 2)} />
  </Svg>
);
