import { countryName } from '../countries';
import type { Availability, CountryAvailability } from './titleDocument';

export const WATCH_GROUPS = [
  { key: 'stream', label: 'Stream' },
  { key: 'free', label: 'Free' },
] as const;

export const WATCH_SOURCE_EXTRAS = [
  { key: 'stremio', label: 'Stremio' },
  { key: 'pirated', label: 'Pirated' },
];

/** The reader's own country, then the others by name. */
export function countriesOf(availability: Availability, own: string): string[] {
  const others = Object.keys(availability).filter((code) => code !== own);
  return [own, ...others.sort((one, other) => countryName(one).localeCompare(countryName(other)))];
}

export const groupsOf = (offers: CountryAvailability | undefined) =>
  WATCH_GROUPS.map(({ key, label }) => ({ label, providers: offers?.[key] ?? [] })).filter(
    ({ providers }) => providers.length > 0,
  );

/** A source that was chosen in another country gets a chip of its own, by which it can be cleared. */
export function chipsOf(offers: CountryAvailability | undefined, selected: string | null) {
  const shown = [...groupsOf(offers).flatMap(({ providers }) => providers), ...WATCH_SOURCE_EXTRAS];
  if (!selected || shown.some(({ key }) => key === selected)) return WATCH_SOURCE_EXTRAS;
  const label = selected.startsWith('p') ? 'Your service' : selected.replaceAll('_', ' ');
  return [{ key: selected, label }, ...WATCH_SOURCE_EXTRAS];
}
