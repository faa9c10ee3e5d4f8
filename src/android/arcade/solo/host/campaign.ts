import { each, SOLO_GAMES } from '../../catalogue';
import { SOLO_FACTS, type SoloGame } from '../../soloGames';

/** How far one game's levels have been played on this phone. */
export interface Campaign {
  /** The highest level that may be picked. */
  unlocked: number;
  /** Where the game begins when it is opened. */
  selected: number;
  /** The most stars earned, by level. */
  stars: Record<string, number>;
}

export const NEW_CAMPAIGN: Campaign = { unlocked: 1, selected: 1, stars: {} };

/** The games with a campaign, and its length. */
export const LEVELS = each(SOLO_FACTS, ({ levels }) => levels);

export const STARRED = SOLO_GAMES.filter((game) => SOLO_FACTS[game].stars);

export function clearLevel(campaign: Campaign, game: SoloGame, level: number, stars?: number): Campaign {
  const unlocked = Math.min(LEVELS[game] ?? 1, Math.max(campaign.unlocked, level + 1));
  return {
    unlocked,
    selected: unlocked,
    stars: stars
      ? { ...campaign.stars, [level]: Math.max(campaign.stars[level] ?? 0, stars) }
      : campaign.stars,
  };
}

const isLevel = (value: unknown) => Number.isInteger(value) && (value as number) >= 1;

/** Throws or answers nothing for a text that is no campaign. */
export function parseCampaign(text: string): Campaign | undefined {
  const { unlocked, selected, stars } = JSON.parse(text);
  return isLevel(unlocked) && isLevel(selected) ? { unlocked, selected, stars: { ...stars } } : undefined;
}
