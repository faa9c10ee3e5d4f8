/*
 * Works out which theme tiles to show and in what colors. A light and a dark look that belong
 * together become one tile under the pair's name, and the same table maps the current look back to
 * its tile.
 */
import { zuiPalettes } from '@/design/palettes';
import type { RemoteLook } from '@/design/publication/schema';
import type { AccountSettings } from '../accountSettings';

/**
 * The order here is the order of the first tiles; published looks follow.
 */
const BUILT_IN_LOOKS = ['twilight', 'midnight', 'light', 'original'];
const HIDDEN_LOOKS = ['ramadan', 'saudi-national-day'];

const LOOK_LABELS: ReadonlyMap<string, string> = new Map([
  ['twilight', 'Dusk'],
  ['midnight', 'Winter'],
  ['light', 'Saudi'],
  ['original', 'Original'],
]);

/** Looks that share one tile, which bears the pair's name. */
const LOOK_PAIRS = [
  { name: 'original', light: 'original', dark: 'original-dark' },
  { name: 'twilight', light: 'twilight-light', dark: 'twilight' },
  { name: 'midnight', light: 'midnight-light', dark: 'midnight' },
  { name: 'zemb', light: 'zemb', dark: 'zemb-dark' },
];

export const pairOf = (look: string) => LOOK_PAIRS.find(({ light, dark }) => look === light || look === dark);

/** The tile that stands for a look. */
export const tileOf = (look: string): string => pairOf(look)?.name ?? look;

export interface LookTile {
  slug: string;
  label: string;
  colors: Record<string, string>;
}

/**
 * With 'light', 'original-dark' and 'oasis' published, the set drops the second 'light' and the
 * filter drops 'original-dark', whose tile is 'original'. That leaves five tiles, 'oasis' last.
 * Later color spreads win, so the account's own tokens override the published ones.
 */
export function lookTiles(published: RemoteLook[], own: AccountSettings['looks'] = []): LookTile[] {
  const builtIn: Record<string, object | undefined> = zuiPalettes;
  return [...new Set([...BUILT_IN_LOOKS, ...published.map(({ slug }) => slug)])]
    .filter((slug) => !HIDDEN_LOOKS.includes(slug) && tileOf(slug) === slug)
    .map((slug) => {
      const remote = published.find((look) => look.slug === slug);
      return {
        slug,
        label: LOOK_LABELS.get(slug) ?? remote?.label ?? slug.replaceAll('-', ' '),
        colors: {
          ...zuiPalettes.original,
          ...builtIn[slug],
          ...remote?.tokens,
          ...own.find((look) => look.slug === slug)?.tokens,
        },
      };
    });
}
