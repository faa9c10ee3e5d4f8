/*
 * Draws a card with the services that offer a title in one country, and lets the reader mark one
 * source as theirs. The country comes from a value stored on the device and picks the entry of
 * `availability` from which both tiles and chips are derived. Tiles and chips get their state and
 * press handler from one helper, so a press on either ends in `onChoose`. The card keeps no copy
 * of the chosen source: a press shows only once the parent passes a new `selected`. Its own state
 * is just whether the country menu is open.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAppearance } from '@/design/appearance';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { Popup } from '@/platform/window/Popup';
import { countryName } from '../countries';
import { MenuRow } from '../DropDown';
import { useWatchCountry } from '../useWatchCountry';
import type { Availability, WatchProvider } from './titleDocument';
import { chipsOf, countriesOf, groupsOf } from './watchSources';

export interface WhereToWatchProps {
  availability: Availability;
  /**
   * The key of a provider or of an extra such as `stremio`, or null when nothing is chosen. It may
   * belong to a service that the shown country does not offer.
   */
  selected: string | null;
  /**
   * While it is true, tiles and chips are disabled and dimmed; the country menu still works.
   */
  busy: boolean;
  /**
   * Gets the key to choose, or null to clear the choice.
   */
  onChoose(source: string | null): void;
}

/** The services that offer a title in the reader's country, and which of them the reader uses. */
export function WhereToWatch({ availability, selected, busy, onChoose }: WhereToWatchProps) {
  const { token } = useZuiTheme();
  const { textScale } = useAppearance();
  const [country, setCountry] = useWatchCountry();
  const [open, setOpen] = useState(false);
  // Undefined when the title has no entry for this country, which `groupsOf` and `chipsOf` both
  // accept.
  const offers = availability[country];
  // Groups without providers are already dropped, so a length of 0 means that nothing is on offer
  // here, whether the entry is absent or its lists are empty.
  const groups = groupsOf(offers);
  // In some looks a well has the colour of the card.
  const well = { backgroundColor: token('bg3'), borderColor: token('border'), borderWidth: 1 };
  const choice = (key: string): Choice => ({
    selected: key === selected,
    disabled: busy,
    // One source at a time: with `p1` selected, a press on `p1` sends null and a press on
    // `stremio` sends `stremio` in its place.
    onPress: () => onChoose(key === selected ? null : key),
  });
  return (
    <View style={[styles.card, { backgroundColor: token('bg2'), borderColor: token('border') }]}>
      <View style={styles.header}>
        <Text role="heading" size={22} weight="bold" tone="fg">
          Where to watch
        </Text>
        <Tap
          role="button"
          label={`Country: ${countryName(country)}`}
          expanded={open}
          margin={12}
          onPress={() => setOpen(!open)}
          style={styles.country}
        >
          <Text
            size={14}
            weight="semibold"
            tone="accent"
            numberOfLines={1}
            style={{ maxWidth: 140 * Math.max(1, textScale) }}
          >
            {countryName(country)}
          </Text>
          <Icon name={open ? 'chevron-up' : 'chevron-down'} size={14} color={token('accent-ink')} />
        </Tap>
      </View>
      {open && (
        <Popup role="menu" onClose={() => setOpen(false)} style={[styles.countries, well]}>
          <ScrollView nestedScrollEnabled>
            {countriesOf(availability, country).map((code) => (
              <MenuRow
                key={code}
                label={countryName(code)}
                selected={code === country}
                onPress={() => {
                  // Only the country changes, not the chosen source: if the new country does not
                  // offer it, `chipsOf` adds a chip for it, so it can still be cleared. The menu
                  // closes without waiting for this call.
                  void setCountry(code);
                  setOpen(false);
                }}
              />
            ))}
          </ScrollView>
        </Popup>
      )}
      {groups.map(({ label, providers }) => (
        <View key={label} style={styles.group}>
          <Text size={12} weight="semibold" tone="quiet" style={styles.groupLabel}>
            {label.toUpperCase()}
          </Text>
          <View style={styles.tiles}>
            {providers.map((provider) => (
              <ProviderTile key={provider.key} provider={provider} {...choice(provider.key)} />
            ))}
          </View>
        </View>
      ))}
      {groups.length === 0 && (
        <View style={[styles.unavailable, well]}>
          <Text size={15} tone="fg">{`Not available in ${countryName(country)}.`}</Text>
          {Object.keys(availability).length > 0 && (
            <Text size={13} tone="quiet">
              Pick another country above to see where it is.
            </Text>
          )}
        </View>
      )}
      <View style={styles.chips}>
        {chipsOf(offers, selected).map(({ key, label }) => (
          <SourceChip key={key} label={label} {...choice(key)} />
        ))}
      </View>
      {!!offers?.link && (
        <Text size={12} tone="quiet" style={styles.credit}>
          Data by JustWatch
        </Text>
      )}
    </View>
  );
}

/**
 * Tile and chip spread this whole onto `Tap`, so its members have to carry the names of `Tap`'s
 * props.
 */
interface Choice {
  selected: boolean;
  disabled: boolean;
  onPress(): void;
}

/**
 * Taking `provider` out first keeps it from reaching `Tap` with the rest. Without a logo the tile
 * shows the first character of the name; spreading the string splits it by code points, so a
 * character outside the basic plane is not cut in half.
 */
function ProviderTile({ provider: { name, logo }, ...choice }: Choice & { provider: WatchProvider }) {
  const { token } = useZuiTheme();
  // The border keeps its width of 2 and only changes colour, so that choosing a tile does not
  // shift its content.
  const borderColor = choice.selected ? token('accent') : 'transparent';
  return (
    <Tap
      role="button"
      label={name}
      {...choice}
      style={[styles.tile, { borderColor }, choice.disabled && styles.busy]}
    >
      <View
        style={[
          styles.logo,
          styles.logoGround,
          !logo && { backgroundColor: token('bg3'), borderColor: token('border'), borderWidth: 1 },
        ]}
      >
        {logo ? (
          <Picture uri={logo} style={styles.logo} />
        ) : (
          <Text size={20} weight="bold" tone="fg">
            {[...name][0]}
          </Text>
        )}
      </View>
      <Text size={12} weight="semibold" tone="fg" numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      {choice.selected && (
        <View style={[styles.badge, { backgroundColor: token('bg2') }]}>
          <Icon name="checkmark-circle" size={20} color={token('accent-ink')} />
        </View>
      )}
    </Tap>
  );
}

function SourceChip({ label, ...choice }: Choice & { label: string }) {
  const { token } = useZuiTheme();
  // The fill and the tone of the text below both follow `selected`, and have to change together to
  // stay readable.
  const fill = { backgroundColor: token(choice.selected ? 'accent' : 'bg3'), borderColor: token('border') };
  return (
    <Tap role="button" {...choice} style={[styles.chip, fill, choice.disabled && styles.busy]}>
      <Text size={14} weight="semibold" tone={choice.selected ? 'on-accent' : 'quiet'}>
        {label}
      </Text>
    </Tap>
  );
}

/**
 * `logo` sizes both the frame and the picture in it, while `logoGround` holds what only the frame
 * needs. The badge hangs 8 over the tile's corner, and `end` puts it on the left in a
 * right-to-left layout.
 */
const styles = StyleSheet.create({
  card: { marginTop: 30, padding: 16, gap: 14, borderRadius: 20, borderWidth: 1 },
  header: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
  },
  country: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  countries: { maxHeight: 260, borderRadius: 14 },
  group: { gap: 8 },
  groupLabel: { letterSpacing: 1 },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  tile: { width: 72, gap: 4, paddingTop: 8, paddingBottom: 4, borderRadius: 16, borderWidth: 2 },
  logo: { width: 52, height: 52, borderRadius: 12 },
  logoGround: { alignSelf: 'center', alignItems: 'center', justifyContent: 'center' },
  name: { textAlign: 'center' },
  badge: { position: 'absolute', top: -8, end: -8, borderRadius: 10 },
  unavailable: { padding: 12, gap: 4, borderRadius: 10 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: { minHeight: 44, paddingHorizontal: 16, borderRadius: 10, borderWidth: 1, justifyContent: 'center' },
  busy: { opacity: 0.6 },
  credit: { textAlign: 'right' },
});
