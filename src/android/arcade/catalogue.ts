// What phone and server ask of the arcade's games. The answers stand in `tableGames` and `soloGames`.
import { SOLO_FACTS, type SoloGame } from './soloGames';
import { type ArcadeGame, type GameFacts, type RoleGame, TABLE_FACTS, type TableFacts } from './tableGames';

export type { SoloGame } from './soloGames';
export type { ArcadeGame, RulesOption } from './tableGames';
export type Game = ArcadeGame | SoloGame;

const FACTS: Record<Game, GameFacts> = { ...TABLE_FACTS, ...SOLO_FACTS };

export const ARCADE_GAMES = Object.keys(TABLE_FACTS) as ArcadeGame[];
export const SOLO_GAMES = Object.keys(SOLO_FACTS) as SoloGame[];

export const isArcadeGame = (id: string): id is ArcadeGame => Object.hasOwn(TABLE_FACTS, id);
export const isSoloGame = (id: string): id is SoloGame => Object.hasOwn(SOLO_FACTS, id);
export const isGame = (id: string): id is Game => Object.hasOwn(FACTS, id);

/** Nothing is known of a game of a later version. */
export const gameFacts = (id: string): GameFacts | undefined => (isGame(id) ? FACTS[id] : undefined);
export const tableFacts = (id: string): TableFacts | undefined =>
  isArcadeGame(id) ? TABLE_FACTS[id] : undefined;

/** One fact of every game. */
export function each<Id extends string, Facts, Fact>(games: Record<Id, Facts>, fact: (facts: Facts) => Fact) {
  const known = Object.entries<Facts>(games).map(([id, facts]) => [id, fact(facts)]);
  return Object.fromEntries(known) as Record<Id, Fact>;
}

export const GAME_NAMES = each(FACTS, ({ name }) => name);
export const GAME_SUMMARIES = each(FACTS, ({ summary }) => summary);
export const GAME_RULES = each(TABLE_FACTS, ({ variants }) => variants);
export const OFFLINE_RULES = each(
  TABLE_FACTS,
  ({ variants, variantsOnPhone }) => variantsOnPhone ?? variants,
);

/** Exactly two seats. */
export const isDuel = (id: string) => tableFacts(id)?.players[1] === 2;
/** Always four seats in two teams. */
export const isFixedTeams = (id: string) => tableFacts(id)?.teams === 'always';
/** Two against two is offered on this phone. */
export const hasOfflineTeams = (id: string) => tableFacts(id)?.teams === 'anywhere';
export const isOnlineOnly = (id: string): id is RoleGame => tableFacts(id)?.secrets === 'roles';
/** On this phone it is always played against bots. */
export const hasHiddenHands = (id: string) => tableFacts(id)?.secrets === 'hands';
/** Bots fill the open seats of an online table. */
export const takesBots = (id: string) => !isDuel(id) && !tableFacts(id)?.storyteller;

/** How many players a match takes. */
export const fewestPlayers = ({ game, teamMode }: { game: string; teamMode: boolean }): number =>
  teamMode ? 4 : (tableFacts(game)?.players[0] ?? 2);

/** The server's switches; none while they load. */
export type GameFlags = Readonly<Record<string, unknown>> | null | undefined;

/** Games are on until the server switches them off, except those that it must switch on. */
export function gameOn(id: string, flags: GameFlags): boolean {
  const flag = flags?.[`game_${id}`];
  return gameFacts(id)?.offered === 'once switched on' ? flag === true : flag !== false;
}

/** A game that is offered no more is still played where a table of it exists. */
export const isOffered = (game: Game): boolean => FACTS[game].offered !== 'no more';

export const soloGamesFor = (flags: GameFlags): SoloGame[] => SOLO_GAMES.filter((id) => gameOn(id, flags));
export const tableGamesFor = (flags: GameFlags): ArcadeGame[] =>
  ARCADE_GAMES.filter((id) => isOffered(id) && gameOn(id, flags));

interface SocialState {
  winnerTeam?: string | null;
  players?: { seatIndex: number; role?: string | null }[];
  grimoire?: { seatIndex: number; team: string }[];
}

/** Who won a social game: its result is a side, not a seat. Nothing for other games and open matches. */
export function socialWin(room: { game: string; state?: unknown }): { team: string; seats: number[] } | null {
  const { winnerTeam: team, players = [], grimoire = [] } = (room.state ?? {}) as SocialState;
  if (!isOnlineOnly(room.game) || !team) return null;
  const winners =
    room.game === 'mafia'
      ? players.filter(({ role }) => role && (role === 'mafia' ? 'mafia' : 'town') === team)
      : grimoire.filter((player) => player.team === team);
  return { team, seats: winners.map(({ seatIndex }) => seatIndex) };
}
