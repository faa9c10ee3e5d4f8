/*
 * Draws the search over films and shows: a filter bar, a grid of posters and a button for the next
 * page. The chosen filters live in the state of Discover and are joined with the watch country on
 * each render. useDiscover turns them into requests and hands back the titles held so far, the
 * genres and how the last request went. The filter bar keeps no filter values of its own: it sends
 * partial changes up, and the merged filters come back to it as props.
 */
import { useRouter } from 'expo-router';
import { useCallback, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { useMeasures } from '@/design/publication/store';
import { Empty } from '@/design/states/Empty';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { countryName } from '../countries';
import { Poster } from '../Poster';
import { PosterGrid, PostersComing, tileSize } from '../PosterGrid';
import { titleRoute } from '../title/titleDocument';
import { useWatchCountry } from '../useWatchCountry';
import { type DiscoverResult, type Filters, resultKey } from './discoverPage';
import { useDiscover } from './useDiscover';

/**
 * The margin on the left and right. The tile size, the grid and the styles below all reckon with
 * it, so a different value in one of them would put the tiles out of line with the filter bar.
 */
const SIDE = 20;
/**
 * One shared array, so that the grid gets the same items from render to render while there are no
 * results. A literal as the default would be a new array each time.
 */
const NOTHING: DiscoverResult[] = [];
/**
 * The country is left out because it comes from useWatchCountry. A change of country thus takes
 * effect at once and leaves the reader's choices alone.
 */
const UNFILTERED: Omit<Filters, 'country'> = {
  query: '',
  type: 'all',
  genre: '',
  year: '',
  availableOnly: false,
};

const moreLabel = (busy: boolean) => (busy ? 'Loading…' : 'Load more');

/** The search through all films and shows. */
export function Discover() {
  const size = tileSize(useWindowDimensions().width, SIDE);
  const [country] = useWatchCountry();
  const [chosen, setChosen] = useState(UNFILTERED);
  // This is a new object on every render. useDiscover can take that, because it compares filters
  // by their serialized key and not by reference.
  const filters = { ...chosen, country };
  // The results are undefined until the first page for the present filters has come, so a changed
  // filter empties the grid. The genres stay from the previous answer meanwhile, and the row of
  // genres does not vanish under the reader's finger.
  const { results = NOTHING, categories, hasMore, busy, failure, loadMore, retry } = useDiscover(filters);
  // It changes only with the tile size, so typing in the search field does not hand the grid a new
  // function.
  const renderTile = useCallback(
    (result: DiscoverResult) => <Tile key={resultKey(result)} result={result} size={size} />,
    [size],
  );
  // An empty grid has three faces: placeholders while busy, nothing after a failure, because the
  // notice in the header already tells of it, and the message only when an answer really brought
  // no titles. The button for more is disabled while busy, so that a second press does not ask
  // again.
  return (
    <Page title="Discover">
      <PosterGrid
        items={results}
        keyOf={resultKey}
        size={size}
        side={SIDE}
        renderTile={renderTile}
        header={
          <>
            <FilterBar
              filters={filters}
              genres={categories}
              choose={(change) => setChosen({ ...chosen, ...change })}
            />
            {!!failure && <Notice message={failure} retry={retry} />}
          </>
        }
        empty={
          busy ? (
            <PostersComing side={SIDE} />
          ) : failure ? null : (
            <Empty figure="watchDesk" message="No titles found." />
          )
        }
        footer={
          <View style={styles.sides}>
            {hasMore && <Action quiet label={moreLabel(busy)} disabled={busy} onPress={loadMore} />}
          </View>
        }
      />
    </Page>
  );
}

interface FilterBarProps {
  filters: Filters;
  genres: string[];
  /**
   * Takes only the fields that change; Discover lays them over the rest.
   */
  choose(change: Partial<Filters>): void;
}

function FilterBar({ filters, genres, choose }: FilterBarProps) {
  const { query, type, genre, year, availableOnly, country } = filters;
  // Decides only whether year and genre are on show. Closing them clears nothing: what was chosen
  // there goes on filtering.
  const [open, setOpen] = useState(false);
  // The label is also the React key, which the mapped genres need, so the genre names have to
  // differ from one another.
  const choice = (label: string, selected: boolean, change: Partial<Filters>) => (
    <View key={label} style={styles.choice}>
      <Action label={label} selected={selected} quiet={!selected} onPress={() => choose(change)} />
    </View>
  );
  // An empty genre stands for all of them, hence the test with !genre. The row of genres reaches
  // the edges of the screen: its negative margin cancels the padding of the bar, and its content
  // puts the same padding back inside. With "handled", a genre can be tapped while the keyboard is
  // up; otherwise the first tap would only close the keyboard.
  return (
    <View style={[styles.sides, styles.filters]}>
      <Field
        accessibilityLabel="Search titles"
        placeholder="Search movies and shows"
        returnKeyType="search"
        value={query}
        onChangeText={(query) => choose({ query })}
      />
      <View style={styles.types}>
        <View style={styles.pair}>
          {choice('All', type === 'all', { type: 'all' })}
          {choice('Movies', type === 'movie', { type: 'movie' })}
        </View>
        <View style={styles.pair}>
          {choice('Shows', type === 'tv', { type: 'tv' })}
          <View style={styles.choice}>
            <Action quiet label="Filters" onPress={() => setOpen(!open)} />
          </View>
        </View>
      </View>
      {choice(`Available in ${countryName(country)}`, availableOnly, { availableOnly: !availableOnly })}
      {open && (
        <>
          <Field
            accessibilityLabel="Release year"
            placeholder="Release year"
            keyboardType="number-pad"
            maxLength={4}
            value={year}
            onChangeText={(year) => choose({ year })}
          />
          <ScrollView
            horizontal
            showsHorizontalScrollIndicator={false}
            keyboardShouldPersistTaps="handled"
            style={styles.edgeToEdge}
            contentContainerStyle={styles.choices}
          >
            {choice('All genres', !genre, { genre: '' })}
            {genres.map((name) => choice(name, name === genre, { genre: name }))}
          </ScrollView>
        </>
      )}
    </View>
  );
}

function Tile({
  result: { kind, id, title, year, posterPath },
  size,
}: {
  result: DiscoverResult;
  size: number;
}) {
  const measure = useMeasures('discover', 'scope');
  const router = useRouter();
  // The double negation turns a year of 0 into false. A bare 0 would be rendered as a child
  // outside a Text, which React Native does not allow.
  return (
    <Tap role="link" label={title} onPress={() => router.push(titleRoute(kind, id))} style={{ width: size }}>
      <Poster path={posterPath} width={size} style={{ borderRadius: measure('cornerRadius') }} />
      <Text size={15} weight="bold" tone="fg" numberOfLines={2} style={styles.title}>
        {title}
      </Text>
      {!!year && (
        <Text size={12} tone="quiet">
          {String(year)}
        </Text>
      )}
    </Tap>
  );
}

const styles = StyleSheet.create({
  sides: { paddingHorizontal: SIDE },
  filters: { gap: 10, paddingTop: 4, paddingBottom: 14 },
  types: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  // On a narrow phone the row breaks in its middle.
  pair: { flexGrow: 1, flexDirection: 'row', gap: 8 },
  choice: { flexGrow: 1 },
  edgeToEdge: { flexGrow: 0, marginHorizontal: -SIDE },
  choices: { gap: 8, paddingHorizontal: SIDE },
  title: { marginTop: 6, textAlign: 'left' },
});
