/*
 * Turns a published look into a palette and settles which look is in force: a current campaign's
 * look goes before the reader's choice.
 */
import { plainColor } from './color';
import { isBuiltInLook, type ZuiLook, type ZuiPalette } from './palettes';
import { currentRemoteCampaign, type RemoteLook, type RemotePublication } from './publication/schema';

/** Published looks write these tokens as one word. */
const paletteNames: Record<string, string | undefined> = {
  accentDim: 'accent-dim',
  accent2: 'accent-2',
  onAccent: 'on-accent',
  canvasBg: 'canvas-bg',
};

export const publishedPalette = (look: RemoteLook): ZuiPalette =>
  Object.fromEntries(
    Object.entries(look.tokens).map(([name, color]) => [paletteNames[name] ?? name, plainColor(color)]),
  );

/** The palette to draw with, and the published look to lay over it. */
export function effectiveLook(
  chosen: string,
  publication: RemotePublication,
  now: number,
): { palette: ZuiLook; published: RemoteLook | undefined } {
  const { looks } = publication.appearance;
  // An unknown slug falls back to 'original', even when it came from a campaign and the reader's
  // own choice is known.
  const wanted = currentRemoteCampaign(publication, now)?.lookSlug ?? chosen;
  const known = isBuiltInLook(wanted) || looks.some((look) => look.slug === wanted);
  const slug = known ? wanted : 'original';
  // The two parts are independent: a slug that is only published draws over the 'original'
  // palette.
  return {
    palette: isBuiltInLook(slug) ? slug : 'original',
    published: looks.find((look) => look.slug === slug),
  };
}
