/*
 * Shows the favourite games in a row of slots, and the sheet in which they are chosen. Slots and
 * sheet draw from one list: a tap in the sheet goes to toggleFavourite, and the list read from the
 * store comes back down as a prop. A filled slot hands its game to the parent, while an empty one
 * opens the sheet, as the edit button does. Closing the sheet saves nothing, since each tap has
 * already been passed on.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { GAME_NAMES, type Game } from '../catalogue';
import { GameTile, TextButton, useArcadeCopy, usePanel } from '../ui';
import { FAVOURITE_SLOTS, favouriteGames, toggleFavourite } from './favouritesStore';
import { GameGrid, GameSheet, type GameTab } from './GameSheet';
import { Heading } from './Heading';

export interface FavouritesProps {
  /** The games in which the player holds a seat. */
  seatedAt: Game[];
  /**
   * Called only from a filled slot. The home answers by opening the new-table sheet at that game.
   */
  play(game: Game): void;
}

/** Four games within one tap. */
export function Favourites({ seatedAt, play }: FavouritesProps) {
  const { token } = useZuiTheme();
  const { copy, pick } = useArcadeCopy();
  const panel = usePanel();
  // May be shorter than the row. Each slot looks up its own index and gets undefined past the end:
  // with two favourites, slots 0 and 1 hold games and those from 2 on offer to add one. Slots are
  // keyed by index because several can be empty at once.
  const favourites = favouriteGames.use();
  // The sheet is mounted only while this is true, so each opening begins afresh on its first tab.
  const [picking, setPicking] = useState(false);
  const edit = () => setPicking(true);
  return (
    <View style={styles.section}>
      <View style={styles.header}>
        <Heading text={copy('Favourites', 'المفضّلة')} />
        <Tap
          role="button"
          label={copy('Edit favourites', 'تعديل المفضّلة')}
          onPress={edit}
          margin={10}
          style={[styles.edit, { backgroundColor: token('bg') }]}
        >
          <Icon name="star-outline" size={13} color={token('accent-ink')} />
          <Text size={13} weight="bold" tone="accent">
            {copy('Edit', 'تعديل')}
          </Text>
        </Tap>
      </View>
      <View style={styles.slots}>
        {Array.from({ length: FAVOURITE_SLOTS }, (_, slot) => favourites.at(slot)).map((game, slot) => (
          <Tap
            key={slot}
            role="button"
            label={game ? pick(GAME_NAMES[game]) : copy('Add a favourite', 'أضف للمفضّلة')}
            onPress={game ? () => play(game) : edit}
            style={[styles.slot, panel]}
            pressedStyle={styles.pressed}
          >
            {game ? (
              <GameTile game={game} size={54} active={seatedAt.includes(game)} />
            ) : (
              <View style={[styles.empty, { borderColor: token('fg3') }]}>
                <Icon name="add" size={22} color={token('accent-ink')} />
              </View>
            )}
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit
              minimumFontScale={0.7}
              size={11}
              weight="semibold"
              tone={game ? 'fg' : 'quiet'}
            >
              {game ? pick(GAME_NAMES[game]) : copy('Add', 'إضافة')}
            </Text>
          </Tap>
        ))}
      </View>
      {picking && (
        <FavouritesPickerModal
          favourites={favourites}
          onToggle={toggleFavourite}
          close={() => setPicking(false)}
        />
      )}
    </View>
  );
}

/**
 * The sheet keeps no copy of the list, so its stars and its count follow whatever the parent
 * passes next.
 */
interface PickerProps {
  favourites: Game[];
  /**
   * Called for a starred tile as for an unstarred one. Adding, removing and the limit are left to
   * the receiver; nothing in the sheet checks them.
   */
  onToggle(game: Game): void;
  close(): void;
}

function FavouritesPickerModal({ favourites, onToggle, close }: PickerProps) {
  const { copy } = useArcadeCopy();
  // Held here because GameGrid keeps no tab of its own.
  const [tab, setTab] = useState<GameTab>('tables');
  // Three favourites give the title "Favourites (3/4)". The 4 is written into both languages, as
  // is the "four" in the sentence below, so another number of slots means changing these texts
  // too.
  const count = favourites.length;
  return (
    <GameSheet
      title={copy('Favourites ({count}/4)', 'المفضّلة ({count}/4)', { count })}
      share={0.82}
      close={close}
      trailing={<TextButton label={copy('Done', 'تم')} onPress={close} />}
    >
      <Text size={13} tone="quiet">
        {copy(
          'Pick up to four games for quick access on your Arcade Home.',
          'اختر حتى أربع ألعاب للوصول السريع من صفحة الأركيد.',
        )}
      </Text>
      <GameGrid tab={tab} onTab={setTab} onGame={onToggle} favourites={favourites} />
    </GameSheet>
  );
}

/**
 * The dashed box of an empty slot has the 54 and the place of a game's tile, so the row keeps its
 * height when a slot is filled or emptied. The slots share the width equally through flex.
 */
const styles = StyleSheet.create({
  section: { gap: 8 },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  edit: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingHorizontal: 8, borderRadius: 8 },
  slots: { flexDirection: 'row', gap: 8 },
  slot: {
    flex: 1,
    alignItems: 'center',
    gap: 6,
    paddingTop: 12,
    paddingBottom: 8,
    paddingHorizontal: 3,
    borderRadius: 13,
  },
  pressed: { opacity: 0.8 },
  empty: {
    width: 54,
    height: 54,
    borderRadius: 13,
    borderWidth: 1,
    borderStyle: 'dashed',
    alignItems: 'center',
    justifyContent: 'center',
  },
});
