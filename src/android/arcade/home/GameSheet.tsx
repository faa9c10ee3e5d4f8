// What the two sheets of the home share: their frame, and the games in two tabs.
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useFeatureFlags } from '@/core/data/features';
import { Cover } from '@/design/controls/Cover';
import { Icon } from '@/design/controls/Icon';
import { SheetHead } from '@/design/controls/Sheet';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { GAME_NAMES, type Game, soloGamesFor, tableGamesFor } from '../catalogue';
import { Banner, Choices, GameTile, GOLD, IconButton, useArcadeCopy, usePanel, useSettings } from '../ui';

/**
 * The frame has a head that stays in place and a body that scrolls. Whether the sheet is open is
 * not known here: the owner mounts it and takes it away in close.
 */
export interface GameSheetProps {
  title: string;
  /** How much of the screen's height it takes, whatever it holds: else a choice would move what was tapped. */
  share: number;
  /**
   * Reached in three ways: from the cover, from dismissing by the head, and from the default close
   * button. It should do the same whichever was used.
   */
  close(): void;
  /** In place of the close button. */
  leading?: ReactNode;
  /**
   * Its holder is at least 36 wide even when empty, which keeps the title from being centred
   * across that space.
   */
  trailing?: ReactNode;
  /**
   * Stands between the head and the scrolling body, so it stays in view however far the player has
   * scrolled. Null and an empty string show no banner.
   */
  notice?: string | null;
  children?: ReactNode;
}

/**
 * The height is a share of the window: 0.85 of 800 gives 680. The bottom inset goes into the
 * padding of the scrolled content, so an inset of 24 leaves 44 below the last item. A leading of
 * false counts as none and brings the close button back, which NewTable relies on.
 */
export function GameSheet({ title, share, close, leading, trailing, notice, children }: GameSheetProps) {
  const { token } = useZuiTheme();
  const { copy } = useArcadeCopy();
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const { reducedMotion } = useSettings();
  return (
    <Cover
      form="sheet"
      label={title}
      beside={copy('Close', 'إغلاق')}
      dim={0.5}
      still={reducedMotion}
      onClose={close}
      style={[styles.sheet, { height: share * height, backgroundColor: token('bg') }]}
    >
      <SheetHead onDismiss={close} style={styles.header}>
        {leading || <IconButton icon="close" label={copy('Close', 'إغلاق')} onPress={close} />}
        <Text role="heading" numberOfLines={1} size={17} weight="bold" tone="fg" style={styles.title}>
          {title}
        </Text>
        <View style={styles.trailing}>{trailing}</View>
      </SheetHead>
      {!!notice && <Banner text={notice} />}
      <ScrollView contentContainerStyle={[styles.body, { paddingBottom: bottom + 20 }]}>
        {children}
      </ScrollView>
    </Cover>
  );
}

/**
 * These words are also the keys of the two game lists and the values of the two choices in
 * GameGrid, so a new tab needs an entry in each.
 */
export type GameTab = 'tables' | 'solo';

/**
 * The grid holds no state: the owner keeps the tab and the favourites and passes them back in
 * after each call.
 */
export interface GameGridProps {
  tab: GameTab;
  onTab(tab: GameTab): void;
  onGame(game: Game): void;
  /** With these, every tile wears a star that tells whether it is one of them. */
  favourites?: Game[];
}

/** The games that the server allows, four to a row. */
export function GameGrid({ tab, onTab, onGame, favourites }: GameGridProps) {
  const { copy, pick } = useArcadeCopy();
  const flags = useFeatureFlags();
  // Both lists are made on every render, though one is shown, because each tab's label carries the
  // count of its own games.
  const games = { tables: tableGamesFor(flags), solo: soloGamesFor(flags) };
  return (
    <>
      <Choices
        options={[
          ['tables', copy('Tables · {count}', 'طاولات · {count}', { count: games.tables.length })],
          ['solo', copy('Solo · {count}', 'فردي · {count}', { count: games.solo.length })],
        ]}
        value={tab}
        onChange={onTab}
      />
      <View style={styles.grid}>
        {games[tab].map((game) => {
          // Undefined when no favourites were given, so the tile then claims neither to be
          // selected nor to be unselected; with favourites it is true or false.
          const starred = favourites?.includes(game);
          return (
            <Tap
              key={game}
              role="button"
              selected={starred}
              onPress={() => onGame(game)}
              style={styles.game}
              pressedStyle={styles.pressed}
            >
              <View>
                <GameTile game={game} size={64} active={starred} />
                {favourites && <Star lit={!!starred} />}
              </View>
              <Text
                numberOfLines={1}
                adjustsFontSizeToFit
                minimumFontScale={0.7}
                size={11}
                weight="semibold"
                tone="fg"
              >
                {pick(GAME_NAMES[game])}
              </Text>
            </Tap>
          );
        })}
      </View>
    </>
  );
}

/**
 * Overlaps the tile's upper corner by 4 each way. The lit style comes last in the list so that its
 * gold wins over the panel's colours.
 */
function Star({ lit }: { lit: boolean }) {
  const { token } = useZuiTheme();
  return (
    <View style={[styles.star, usePanel(), lit && styles.lit]}>
      <Icon name={lit ? 'star' : 'star-outline'} size={12} color={lit ? '#000000' : token('fg2')} />
    </View>
  );
}

/**
 * Four tiles of 25% fill a row exactly, so the grid has a gap between rows only; one between
 * columns would push the fourth tile onto the next line. The space at the sides comes from each
 * tile's own padding.
 */
const styles = StyleSheet.create({
  sheet: { width: '100%', maxWidth: 520, borderTopLeftRadius: 22, borderTopRightRadius: 22 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 16, paddingBottom: 10 },
  title: { flex: 1, textAlign: 'center' },
  trailing: { minWidth: 36 },
  body: { paddingHorizontal: 16, paddingTop: 6, gap: 14 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 14, paddingTop: 4 },
  game: { width: '25%', alignItems: 'center', gap: 6, paddingHorizontal: 2 },
  pressed: { opacity: 0.7 },
  star: {
    position: 'absolute',
    top: -4,
    right: -4,
    width: 22,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
  },
  lit: { backgroundColor: GOLD, borderColor: GOLD },
});
