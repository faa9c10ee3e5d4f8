/*
 * Lets the reader choose a place and reports it through `onChange`, while the choice itself is
 * held by the parent. As long as `place` is empty, the typed text goes to a finder whose store
 * supplies the nearby places, the results and the coordinates for the rows below the field. Typed
 * names and listed places are reported through `take`, presets directly. Once `place` is set, a
 * single row replaces the search and offers to remove or replace it.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { failureMessage } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { alert } from '@/design/controls/alert';
import { Icon } from '@/design/controls/Icon';
import { Revealed } from '@/design/controls/Revealed';
import { useCopy } from '@/design/copy';
import { Spinner } from '@/design/states/Spinner';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { onReturn } from '@/platform/system/appState';
import { Rows } from '@/platform/touch/secondTap';
import { ClearButton, SearchField } from '../SearchField';
import { PlaceRow } from './PlaceRow';
import { PresetTiles } from './PresetTiles';
import { createPlaceFinder, distanceLabel } from './placeFinder';
import { type Coordinates, PLACE_PRESETS, type PlacePresets } from './placeTypes';

/**
 * Caps the listed places, nearby or found; the "Use …" row is not counted.
 */
const SHOWN = 6;

export interface CheckinPlaceHandle {
  /** Chooses what stands in the search field, as its "Use …" does. */
  takeTyped(): void;
}

export interface CheckinPlaceProps {
  ref?: Ref<CheckinPlaceHandle>;
  /** Empty while none is chosen. */
  place: string;
  preset?: string;
  coordinates?: Coordinates | null;
  disabled?: boolean;
  /**
   * An empty place takes the choice back. Only a preset brings a key, and it comes without
   * coordinates.
   */
  onChange(place: string, presetKey: string | undefined, coordinates: Coordinates | null): void;
  /** Is told why "Enable location" failed, and nothing once that no longer holds. */
  onError(message: string): void;
}

/**
 * Joins a finder's functions with the current state of its store, so that the component redraws as
 * places or coordinates arrive.
 */
function usePlaceFinder(initial: Coordinates | null, query: string) {
  const chooser = useCopy();
  const language = useLatest(() => chooser);
  // Made once per mount, so a later change of `initial` has no effect on it.
  const [finder] = useState(() => createPlaceFinder(initial, language));
  const state = finder.store.use();
  // Taken apart into numbers, so that the search effect compares their values and does not run
  // again for an equal spot in a new object.
  const { lat, lng } = state.coordinates ?? {};
  // biome-ignore lint/correctness/useExhaustiveDependencies: places are named in the reader's language
  useEffect(() => {
    finder.open();
    // Somebody may begin on the way, and only write on once they are there.
    return onReturn(finder.open);
  }, [finder, chooser]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another spot or language finds other places
  useEffect(() => finder.search(query), [finder, query, lat, lng, chooser.ar]);
  return { ...finder, ...state };
}

/** Chooses a place: one of the presets, one nearby, one that a search found, or just a name. */
export function CheckinPlace({
  ref,
  place,
  preset,
  coordinates,
  disabled,
  onChange,
  onError,
}: CheckinPlaceProps) {
  const theme = useZuiTheme();
  const { copy, ar } = useCopy();
  const presets = useRemote<PlacePresets>(PLACE_PRESETS);
  // What was taken back on another device meanwhile would go out from here.
  useRefreshWhenShown(presets.refresh);
  const [text, setText] = useState('');
  const [focused, setFocused] = useState(false);
  const query = text.trim();
  // With a place chosen the finder is given an empty query, even if `text` still holds what was
  // typed.
  const finder = usePlaceFinder(coordinates ?? null, place ? '' : query);

  function take(name: string, spot: Coordinates | null) {
    // The field goes away with the choice, and tells of no blur.
    setFocused(false);
    // No key goes along, so a preset chosen earlier does not stay attached to the new name.
    onChange(name, undefined, spot);
  }

  // Empties the field as well. Replacing a place calls this with an empty name, which brings back
  // a blank search.
  function choose(name: string, spot: Coordinates | null) {
    setText('');
    take(name, spot);
  }

  // Without a dependency list the handle is renewed with each render, so `takeTyped` sees the
  // current text and coordinates. It does nothing while a place is chosen or the field holds only
  // spaces.
  useImperativeHandle(ref, () => ({
    takeTyped: () => !place && query !== '' && choose(query, finder.coordinates),
  }));

  function remove() {
    onChange('', undefined, null);
    finder.loadNearby();
  }

  // The keyboard's search key takes the trimmed text as a name, together with the finder's
  // coordinates if there are any. `text` itself is kept, so it stands in the field again if the
  // place is removed.
  function submit() {
    if (query) take(query, finder.coordinates);
  }

  function focus() {
    setFocused(true);
    // A failure is dropped here, since merely touching the field should raise no error; the
    // "Enable location" row reports its own.
    if (!finder.coordinates) finder.locateDevice(true).catch(() => {});
  }

  // Remembers that the parent was given a message from here. Without it the effect below would
  // send an empty one on mounting whenever no location is needed. A ref will do, as nothing drawn
  // depends on it.
  const isTold = useRef(false);
  const tell = useLatest((message: string) => {
    isTold.current = message !== '';
    onError(message);
  });
  // Unlike focusing the field, this tells the parent why it failed, with a general sentence to
  // fall back on.
  function enableLocation() {
    const otherwise = copy('Could not get location.', 'ما قدرنا نحدد موقعك.');
    finder.locateDevice(true).catch((failure) => tell(failureMessage(failure, otherwise)));
  }
  useEffect(() => {
    // Allowed since, if only in the settings.
    if (!finder.needsLocation && isTold.current) tell('');
  }, [finder.needsLocation, tell]);

  // Stands after the hooks, which must run in the same order with and without a place.
  if (place) {
    return <ChosenPlace place={place} disabled={disabled} remove={remove} replace={() => choose('', null)} />;
  }

  // Nearby places are listed until something other than spaces is typed.
  const listed = (query ? finder.results : finder.nearby).slice(0, SHOWN);
  // Looks at `text` and not at `query`, so that a field of nothing but spaces can be cleared too.
  const clear = text !== '' && <ClearButton label={copy('Clear', 'مسح')} onPress={() => setText('')} />;
  // The presets give way once the field has the focus or holds any text. The "Use …" row waits
  // until the search is over, and is there even when nothing was found.
  return (
    <Revealed search={text}>
      <View>
        <View style={styles.searchRow}>
          <View style={styles.field}>
            <SearchField
              label={copy('Search places', 'ابحث عن مكان')}
              placeholder={copy('Search places nearby', 'ابحث عن مكان قريب')}
              maxLength={120}
              editable={!disabled}
              value={text}
              onChangeText={setText}
              onFocus={focus}
              onBlur={() => setFocused(false)}
              onSubmitEditing={submit}
              style={ar && styles.arabic}
              end={finder.searching ? <Spinner /> : clear}
            />
          </View>
          {!focused && text === '' && (
            <PresetTiles
              names={presets.data?.presets}
              preset={preset}
              disabled={disabled}
              onChoose={(name, key) => onChange(name, key, null)}
            />
          )}
        </View>
        {/* They change by themselves as the phone learns where it is. */}
        <Rows>
          {finder.needsLocation && (
            <PlaceRow
              name={copy('Enable location to see nearby places', 'فعّل الموقع لعرض الأماكن القريبة')}
              icon={<Icon name="navigate" size={16} color={theme.token('accent-ink')} />}
              onPress={enableLocation}
            />
          )}
          {!query && finder.loadingNearby && listed.length === 0 && (
            <PlaceRow name={copy('Finding nearby places…', 'جارٍ البحث عن أماكن قريبة…')} icon={<Spinner />} />
          )}
          {listed.map(({ id, name, detail, lat, lng, distance }) => (
            <PlaceRow
              key={id}
              name={name}
              detail={detail}
              disabled={disabled}
              end={
                <Text size={13} tone="quiet">
                  {distanceLabel(distance)}
                </Text>
              }
              onPress={() => choose(name, { lat, lng })}
            />
          ))}
          {query !== '' && !finder.searching && (
            <PlaceRow
              name={copy('Use "{query}"', 'استخدام "{query}"', { query })}
              icon={<Icon name="add" size={18} color={theme.token('accent-ink')} />}
              disabled={disabled}
              onPress={() => choose(query, finder.coordinates)}
            />
          )}
        </Rows>
      </View>
    </Revealed>
  );
}

interface ChosenPlaceProps {
  place: string;
  disabled?: boolean;
  remove(): void;
  replace(): void;
}

/**
 * Pressing the row opens a menu. Both of its actions end in an empty `place` and so bring the
 * search back: `remove` also loads the nearby places again, `replace` also clears the typed text.
 */
function ChosenPlace({ place, disabled, remove, replace }: ChosenPlaceProps) {
  const { token } = useZuiTheme();
  const { copy, plain } = useCopy();
  return (
    <PlaceRow
      name={place}
      label={plain('Location options, {place}', 'خيارات الموقع، {place}', { place })}
      disabled={disabled}
      end={<Icon name="ellipsis-horizontal" size={20} color={token('fg2')} />}
      onPress={() =>
        alert(place, undefined, [
          { text: copy('Remove location', 'إزالة المكان'), style: 'destructive', onPress: remove },
          { text: copy('Replace location', 'تغيير المكان'), onPress: replace },
          { text: copy('Cancel', 'إلغاء'), style: 'cancel' },
        ])
      }
    />
  );
}

/**
 * The field takes whatever width the presets leave, and all of it once they are gone.
 */
const styles = StyleSheet.create({
  searchRow: { flexDirection: 'row', gap: 6, marginBottom: 6 },
  field: { flex: 1 },
  arabic: { textAlign: 'right' },
});
