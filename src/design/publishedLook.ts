import { isBuiltInLook, type ZuiLook, type ZuiPalette } from './palettes';
import type { RemoteLook, RemotePublication } from './publication/schema';

/** Published looks write these tokens as one word. */
const paletteNames: Record<string, string | undefined> = {
  accentDim: 'accent-dim',
  accent2: 'accent-2',
  onAccent: 'on-accent',
  canvasBg: 'canvas-bg',
};

export const publishedPalette = (look: RemoteLook): ZuiPalette =>
  Object.fromEntries(Object.entries(look.tokens).map(([name, color]) => [paletteNames[name] ?? name, color]));

/** The palette to draw with, and the published look to lay over it. */
export function effectiveLook(
  chosen: string,
  { forcedCampaign: campaign, looks }: RemotePublication['appearance'],
  now: number,
): { palette: ZuiLook; published: RemoteLook | undefined } {
  const running = campaign && Date.parse(campaign.startsAt) <= now && now < Date.parse(campaign.endsAt);
  const wanted = running ? campaign.lookSlug : chosen;
  const known = isBuiltInLook(wanted) || looks.some((look) => look.slug === wanted);
  const slug = known ? wanted : 'original';
  return {
    palette: isBuiltInLook(slug) ? slug : 'original',
    published: looks.find((look) => look.slug === slug),
  };
}
