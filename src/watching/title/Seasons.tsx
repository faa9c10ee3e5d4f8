/*
 * Draws the auto-mark switch and a card for each season, with a header that opens and closes it.
 * `opened` holds the number of the open season, and `Episodes` is mounted just for that one, so a
 * list is not asked for before its card opens. The page's shared props pass through in `show`,
 * while those that depend on the season are worked out here from the title document.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeldInPlace } from '@/design/controls/heldInPlace';
import { Icon } from '@/design/controls/Icon';
import { SwitchRow } from '@/design/forms/Switch';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Episodes, type EpisodesProps } from './Episodes';
import type { TitleSeason } from './titleDocument';

export interface SeasonsProps extends Omit<EpisodesProps, 'season' | 'complete' | 'watchedCount'> {
  seasons: TitleSeason[];
  autoMark: boolean;
}

/** A card for each season of a show, of which one at a time is open. */
export function Seasons({ seasons, autoMark, ...show }: SeasonsProps) {
  const { token } = useZuiTheme();
  // Null means that all cards are closed. Opening season 2 while 1 is open replaces the number,
  // which closes 1 in the same render.
  const [opened, setOpened] = useState<number | null>(null);
  const card = [styles.card, { backgroundColor: token('bg2'), borderColor: token('border') }];
  return (
    <View style={styles.block}>
      <Text role="heading" size={22} weight="bold" tone="fg">
        Episodes
      </Text>
      <SwitchRow
        label="Auto-mark earlier episodes"
        value={autoMark}
        disabled={show.busy}
        onChange={(value) => show.change({ action: 'autoMark', value })}
        style={[card, styles.autoMark]}
      />
      {seasons.map((season) => {
        const { number, episodeCount, watchedCount } = season;
        // The first test keeps a season without episodes from counting as complete, as 0 >= 0
        // holds. A count above the total, such as 12 of 10, is complete.
        const complete = episodeCount > 0 && watchedCount >= episodeCount;
        const open = number === opened;
        return (
          <View key={number} style={card}>
            <SeasonHeader
              season={season}
              complete={complete}
              open={open}
              onPress={() => setOpened(open ? null : number)}
            />
            {open && <Episodes {...show} season={number} complete={complete} watchedCount={watchedCount} />}
          </View>
        );
      })}
    </View>
  );
}

interface SeasonHeaderProps {
  season: TitleSeason;
  complete: boolean;
  open: boolean;
  onPress(): void;
}

function SeasonHeader({
  season: { name, episodeCount, watchedCount },
  complete,
  open,
  onPress,
}: SeasonHeaderProps) {
  const { token } = useZuiTheme();
  // 3 of 8 gives 37.5. For 0 of 0 the divisor becomes 1 and the result 0, not NaN; 12 of 10 stops
  // at 100, so the fill does not run out of its bar.
  const percent = Math.min(100, (watchedCount / Math.max(1, episodeCount)) * 100);
  // The season that closes may stand above.
  const { view, holding } = useHeldInPlace(open);
  // When a season above closes, its rows vanish and this header would jump up by their height.
  // `holding` wraps the press for that case, the ref marks the line to keep still, and the page
  // lends its scrolling through `ScrollBy`.
  return (
    <Tap role="button" expanded={open} onPress={holding(onPress)} style={styles.header}>
      <View ref={view} style={styles.line}>
        <Text size={18} weight="bold" tone="fg">
          {name}
        </Text>
        {complete && <Icon name="checkmark-circle" size={18} color={token('accent-ink')} />}
        <Text size={15} tone="quiet" style={styles.count}>{`${watchedCount}/${episodeCount}`}</Text>
        <Icon name={open ? 'chevron-up' : 'chevron-down'} size={16} color={token('fg3')} />
      </View>
      <View style={[styles.bar, { backgroundColor: token('bg4') }]}>
        <View style={[styles.bar, { width: `${percent}%`, backgroundColor: token('accent') }]} />
      </View>
    </Tap>
  );
}

/**
 * `bar` styles both the track and the fill inside it, so the two agree in height and corners.
 * `count` takes the free width, which pushes the chevron to the far end.
 */
const styles = StyleSheet.create({
  block: { marginTop: 30, gap: 12 },
  card: { paddingHorizontal: 16, borderRadius: 20, borderWidth: 1 },
  autoMark: { minHeight: 56 },
  header: { gap: 10, paddingVertical: 16 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  count: { flex: 1, textAlign: 'right' },
  bar: { height: 4, borderRadius: 2 },
});
