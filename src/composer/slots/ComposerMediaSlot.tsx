/*
 * Lets the writer pick the song, title, game or book of a post, switching between two views. The
 * closed view is a tile with the choice, or an invitation to search; the open one has a search
 * field, source tabs for "watching" and the results. Only whether the search is open is held here.
 * Search text, results, source and selection come from the parent and go back to it through
 * callbacks, so a pick shows once the parent passes it down as `selected`.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Loading } from '@/design/controls/Loading';
import { Revealed } from '@/design/controls/Revealed';
import { well } from '@/design/controls/well';
import { type CopyChooser, useCopy } from '@/design/copy';
import { Glyph } from '@/design/icons/Glyph';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { ClearButton, SearchField } from '@/media/SearchField';
import { Tap } from '@/platform/touch/tap';
import type { ComposeSelection } from '../draft/selection';
import { artworkUrl, type WatchingSource, watchingSourceLabels } from './candidates';
import { type ReadingStatusProps, SelectionDetails } from './SelectionDetails';
import { Artwork, SelectionRow } from './SelectionRow';
import { Slot, TILE } from './Slot';

export interface ComposerMediaSlotProps extends ReadingStatusProps {
  kind: 'listening' | 'watching' | 'playing';
  caption: ReactNode;
  selected: ComposeSelection | null;
  /** Undefined until the search has an answer. */
  results?: readonly ComposeSelection[];
  search: string;
  onSearch(text: string): void;
  loading: boolean;
  /**
   * Counts for the label, the tile and the tabs only when the kind is "watching".
   */
  source: WatchingSource;
  sources: readonly WatchingSource[];
  onSource(source: WatchingSource): void;
  /**
   * Null takes the present choice back.
   */
  onSelect(selection: ComposeSelection | null): void;
}

function searchLabel({ kind, source }: ComposerMediaSlotProps, { copy }: CopyChooser): string {
  if (kind === 'playing') return copy('Search for a game', 'ابحث عن لعبة');
  if (kind === 'listening') return copy('Search for a song', 'ابحث عن أغنية');
  // Only "watching" gets this far, and its label names the chosen source. The English name is put
  // in lower case because it stands inside a sentence.
  const [en, ar] = watchingSourceLabels[source];
  return copy('Search {source}', 'ابحث في {source}', { source: [en.toLowerCase(), ar] });
}

function TileFace({ kind, source, selected }: ComposerMediaSlotProps) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  // A choice without artwork goes on to the icon below, in a fainter color and without the word,
  // as its title is told beside the tile.
  if (selected && artworkUrl(selected, TILE, 1)) return <Artwork of={selected} width={TILE} height={TILE} />;
  const isBook = kind === 'watching' && source === 'book';
  const color = theme.token(selected ? 'fg3' : 'accent-ink');
  return (
    <>
      {isBook ? (
        <Icon name="book-outline" size={26} color={color} />
      ) : (
        <Glyph name={kind === 'listening' ? 'music' : 'film'} size={26} color={color} />
      )}
      {!selected && (
        <Text translate size={12} weight="semibold" tone="quiet">
          {isBook ? copy('Book', 'كتاب') : kind === 'listening' ? 'Song' : 'Title'}
        </Text>
      )}
    </>
  );
}

function SourceTabs({ source, sources, onSource, disabled }: ComposerMediaSlotProps) {
  const theme = useZuiTheme();
  const { pick } = useCopy();
  return (
    <View role="tablist" style={styles.tabs}>
      {sources.map((each) => (
        <Tap
          key={each}
          role="tab"
          selected={each === source}
          disabled={disabled}
          onPress={() => onSource(each)}
          style={[styles.tab, well(theme), each === source && { backgroundColor: theme.token('bg4') }]}
        >
          <Text size={14} weight="semibold" tone={each === source ? 'fg' : 'quiet'}>
            {pick(watchingSourceLabels[each])}
          </Text>
        </Tap>
      ))}
    </View>
  );
}

/** Chooses the song, title, game or book of a post. The composer does the searching. */
export function ComposerMediaSlot(props: ComposerMediaSlotProps) {
  const { kind, caption, selected, results, search, onSearch, loading, onSelect, disabled } = props;
  const chooser = useCopy();
  const [open, setOpen] = useState(false);
  const label = searchLabel(props, chooser);

  // The choice has to go first, for as long as `selected` is set the tile stays in view even with
  // `open` true. Whoever taps "Change" and then closes the search has therefore given up the
  // earlier choice.
  const openSearch = () => {
    onSelect(null);
    setOpen(true);
  };
  // The search text goes too, so that the next opening does not begin with old words.
  const closeSearch = () => {
    setOpen(false);
    onSearch('');
  };

  // A selection outranks an open search, so one that is set from outside shows its tile at once.
  if (!open || selected) {
    return (
      <View style={styles.column}>
        <Slot
          caption={caption}
          label={selected ? `Change ${selected.title}` : label}
          empty={!selected}
          disabled={disabled}
          onPress={openSearch}
        >
          <TileFace {...props} />
        </Slot>
        {selected && <SelectionDetails {...props} selected={selected} />}
      </View>
    );
  }
  // Undefined results are not an empty list, so the message waits for a real answer. Songs and
  // games without a match show no message, just an empty list.
  const nothingFound = kind === 'watching' && results?.length === 0;
  return (
    <View style={styles.column}>
      <Revealed>
        {kind === 'watching' && <SourceTabs {...props} />}
        <SearchField
          autoFocus
          label={label}
          value={search}
          onChangeText={onSearch}
          editable={!disabled}
          end={<ClearButton label="Close search" onPress={closeSearch} />}
        />
        {loading && <Loading kind="inline" />}
        {nothingFound && (
          <Text size={14} tone="quiet" style={styles.nothing}>
            {chooser.copy('No matches found.', 'ما لقينا نتائج.')}
          </Text>
        )}
        <View>
          {results?.map((result, index) => (
            <SelectionRow
              key={index}
              result={result}
              disabled={disabled}
              onPress={() => {
                // Picking also closes the search. Were `open` left true, the search would spring
                // up again as soon as the selection is cleared.
                onSelect(result);
                closeSearch();
              }}
            />
          ))}
        </View>
      </Revealed>
      {caption}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 10 },
  tabs: { flexDirection: 'row', gap: 8 },
  tab: { flex: 1, minHeight: 38, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  nothing: { textAlign: 'center', paddingVertical: 8 },
});
