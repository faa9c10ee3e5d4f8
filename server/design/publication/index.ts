import type { RemotePublication, RemoteSurface } from '@/design/publication/schema';
import { looks } from './looks';
import { pages } from './pages';
import { settingsHome } from './settingsHome';

const surface = (): RemoteSurface => ({
  screenSections: {},
  copy: {},
  assets: {},
  pages,
  supportLink: null,
  announcement: null,
  screenLayouts: { 'settings-home': settingsHome },
});

/** What the app shows beyond its build. A phone never goes back to a lower revision: only ever raise it. */
export const publication: RemotePublication = {
  schemaVersion: 1,
  revision: 3,
  publishedAt: '2026-12-27T04:00:00.000Z',
  minimumClientVersion: null,
  maximumClientVersion: null,
  appearance: { defaultLookSlug: null, iconKey: 'primary', looks, forcedCampaign: null },
  ios: surface(),
  web: { screenSections: {}, copy: {}, assets: {} },
  android: surface(),
};
