import { storedValue } from '@/core/data/storedValue';
import { deviceCountry } from './countries';

const stored = storedValue('zemb.watch.country', {
  fallback: deviceCountry(),
  parse: (text) => text || undefined,
});

/** The country whose services are shown: one for the device. */
export const useWatchCountry = () => [stored.use(), stored.set] as const;
