/*
 * Draws a card of rows that each call their own onPress. Fixed measures are joined with text sizes
 * from the reader's settings, and the result goes to ZuiListRow together with the direction and
 * the font face.
 */
import { useAppearance } from '@/design/appearance';
import { Icon, type IconName } from '@/design/controls/Icon';
import { ZuiListRow } from '@/design/controls/Row';
import { SettingsCard, useFace } from './form/rows';
import { useMirror } from './mirror';

export interface LinkRow {
  label: string;
  /**
   * A row without one still gets an icon function, which then draws nothing.
   */
  glyph?: IconName;
  onPress(): void;
}

const METRICS = {
  minHeight: 58,
  tileSize: 34,
  tileRadius: 11,
  chevronBacking: 25,
  gap: 12,
  separatorInset: 60,
};

interface RowsCardProps {
  title?: string;
  rows: LinkRow[];
  /**
   * Leaves out the icons and lets the separators begin at the edge, with an inset of 0 instead of
   * 60.
   */
  withoutTiles?: boolean;
}

/** Rows that lead somewhere, in the reader's font and size. */
export function RowsCard({ title, rows, withoutTiles = false }: RowsCardProps) {
  const { textScale } = useAppearance();
  const { mirrored } = useMirror();
  const face = useFace('SourceSansSemibold');
  // The text grows with the reader's scale, the tiles and gaps do not: at a scale of 1.5 the title
  // size is 21 and the detail size 16.5.
  const sizes = {
    ...METRICS,
    ...(withoutTiles && { separatorInset: 0 }),
    titleSize: 14 * textScale,
    detailSize: 11 * textScale,
  };
  // The last row has no line under it: of three rows, indexes 0 and 1 get a width of 1 and index 2
  // gets 0. Rows are keyed by position, so one that moves takes over the component of its new
  // place.
  return (
    <SettingsCard variant="list" title={title}>
      {rows.map(({ label, glyph, onPress }, index) => (
        <ZuiListRow
          key={index}
          label={label}
          onPress={onPress}
          mirrored={mirrored}
          icon={
            withoutTiles
              ? undefined
              : (color, size) => glyph && <Icon name={glyph} size={size} color={color} />
          }
          metrics={{ ...sizes, lineWidth: index < rows.length - 1 ? 1 : 0 }}
          titleStyle={face}
        />
      ))}
    </SettingsCard>
  );
}
