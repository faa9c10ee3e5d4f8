// The games that are played at a table with seats, in the order in which a new table offers them. Phone and server read
// everything here that they know of a game beside its rules (`table/games`) and its board (`boards/Board`).
import type { Pair } from '@/design/sentence';
import { DIFFICULTIES, type Difficulty } from './difficulty';

/** What any game of the arcade says of itself. */
export interface GameFacts {
  name: Pair;
  summary: Pair;
  /** The tiles of these two families have tints of their own. */
  tile?: 'classic' | 'grid';
  /** Other games are offered until the server switches them off. */
  offered?: 'once switched on' | 'no more';
}

/** A rule variant: what the server is told, and how it is called. The first of a game is its default. */
export type RulesOption = readonly [value: string, en: string, ar: string];

export interface TableFacts extends GameFacts {
  players: readonly [fewest: number, most: number];
  /** Two against two. Where it is a choice, some games offer it on this phone too. */
  teams: 'never' | 'online' | 'anywhere' | 'always';
  /**
   * What the players keep from each other. Friends who pass one phone would see each other's hands, so there it is played
   * against bots. Roles take a server, and everybody acts at once.
   */
  secrets: 'none' | 'hands' | 'roles';
  /** How well its bots can be asked to play on this phone. Others know one way only. */
  botLevels?: readonly Difficulty[];
  /** What is heard when somebody has moved, if not a soft pop. */
  cue?: 'card' | 'dice' | 'tileSnap';
  /** Its board shows the players, the turn and the score itself. */
  ownLines?: true;
  /** A tap on a player nudges them; elsewhere it reports them. */
  nudges?: true;
  /** Bots fill a table only so far: a town of twelve makes long days. */
  botsUpTo?: number;
  /** A person may tell the story from a seat of their own. No bot can follow one. */
  storyteller?: true;
  /** Of every table, or only of one on this phone. */
  variants?: readonly RulesOption[];
  variantsOnPhone?: readonly RulesOption[];
}

const DUEL = {
  players: [2, 2],
  teams: 'never',
  secrets: 'none',
  botLevels: DIFFICULTIES,
} satisfies Partial<TableFacts>;

/** Four at cards, each opposite their partner. */
const PARTNERS = {
  players: [4, 4],
  teams: 'always',
  secrets: 'hands',
  botLevels: DIFFICULTIES,
  cue: 'card',
  ownLines: true,
} satisfies Partial<TableFacts>;

const games = {
  baloot: {
    name: ['Baloot', 'بلوت'],
    summary: ['2v2 Saudi Baloot · Sun & Hokum · to 152', 'بلوت سعودي ٢ ضد ٢ · صن وحكم · لين ١٥٢'],
    tile: 'classic',
    ...PARTNERS,
  },
  dominoes: {
    name: ['Dominoes', 'دومينو'],
    summary: ['Regular to 100 or American to 150 · 2–4 players', 'عادي لين ١٠٠ أو أمريكي لين ١٥٠ · ٢ إلى ٤'],
    tile: 'classic',
    players: [2, 4],
    teams: 'online',
    secrets: 'hands',
    cue: 'tileSnap',
    variants: [
      ['classic', 'Regular · 2 ends', 'عادي · طرفين'],
      ['all_fives', 'American · 4 ends', 'أمريكي · ٤ أطراف'],
    ],
  },
  whist: {
    name: ['Whist', 'ويست'],
    summary: ['2v2 partnership tricks · Classic or Bid', '٢ ضد ٢ بالشراكة · كلاسيك أو مزايدة'],
    tile: 'classic',
    ...PARTNERS,
    variants: [
      ['classic', 'Classic · to 7', 'كلاسيك · لين ٧'],
      ['bid', 'Bid · to 10', 'مزايدة · لين ١٠'],
    ],
  },
  zemb_one: {
    name: ['Zemb One', 'زمب وان'],
    summary: [
      'Match colour or rank · call ONE on your last card',
      'طابق اللون أو الرقم · وقول وان على آخر ورقة',
    ],
    players: [2, 4],
    teams: 'anywhere',
    secrets: 'hands',
    cue: 'card',
    ownLines: true,
  },
  ludo: {
    name: ['Zemb Dice', 'زمب دايس'],
    summary: ['Race four chips home · 2–4P or 2v2', 'وصّل قطعك الأربع للبيت · ٢ إلى ٤ أو ٢ ضد ٢'],
    players: [2, 4],
    teams: 'anywhere',
    secrets: 'none',
    cue: 'dice',
    ownLines: true,
    nudges: true,
  },
  tile_run: {
    name: ['Tile Run', 'تايل رن'],
    summary: ['Sets and runs of 3+ tiles · clear your rack', 'مجموعات وسلاسل من ٣ فأكثر · فضّي رفّك'],
    players: [2, 4],
    teams: 'online',
    secrets: 'hands',
    botLevels: ['easy', 'normal'],
    cue: 'tileSnap',
  },
  chess: {
    name: ['Chess', 'شطرنج'],
    summary: ['Full rules · against a bot or a friend', 'القوانين كاملة · ضد روبوت أو صاحبك'],
    tile: 'classic',
    ...DUEL,
    cue: 'tileSnap',
  },
  wizards_chess: {
    name: ["Wizard's Chess", 'شطرنج السحرة'],
    summary: ['Chess with spells, wards and runes', 'شطرنج بتعاويذ ودروع ورموز'],
    tile: 'classic',
    offered: 'no more',
    ...DUEL,
    cue: 'tileSnap',
  },
  dots: {
    name: ['Dots', 'نقاط ومربعات'],
    summary: ['Close boxes for extra turns · 2–4 players', 'سكّر المربعات وخذ دور زيادة · ٢ إلى ٤'],
    tile: 'grid',
    players: [2, 4],
    teams: 'online',
    secrets: 'none',
    variantsOnPhone: [
      ['5', '5×5', '٥×٥'],
      ['4', '4×4', '٤×٤'],
      ['6', '6×6', '٦×٦'],
    ],
  },
  connect_four: {
    name: ['Connect 4', 'أربعة في صف'],
    summary: ['Drop four in a row · against a bot or a friend', 'أربعة ورا بعض · ضد روبوت أو صاحبك'],
    tile: 'grid',
    ...DUEL,
  },
  tictactoe: {
    name: ['Tic-Tac-Toe', 'إكس أو'],
    summary: ['3×3 · against a bot or a friend', '٣×٣ · ضد روبوت أو صاحبك'],
    tile: 'grid',
    ...DUEL,
    variantsOnPhone: [
      ['classic', '3×3', '٣×٣'],
      ['infinity', 'Infinity', 'بلا نهاية'],
      ['quad', '4×4', '٤×٤'],
    ],
  },
  mafia: {
    name: ['Mafia', 'مافيا'],
    summary: ['Mafia, Doctor & Detective · online · 5–12', 'مافيا ودكتور ومحقق · أونلاين · ٥ إلى ١٢'],
    players: [5, 12],
    teams: 'never',
    secrets: 'roles',
    botsUpTo: 7,
  },
  watertower: {
    name: ['BOTC', 'BOTC'],
    summary: ['Social deduction with a Storyteller · online · 5–10', 'لعبة خداع وراوي · أونلاين · ٥ إلى ١٠'],
    players: [5, 10],
    teams: 'never',
    secrets: 'roles',
    storyteller: true,
  },
} satisfies Record<string, TableFacts>;

export type ArcadeGame = keyof typeof games;

/** The games that take a server to keep their roles secret. */
export type RoleGame = {
  [Id in ArcadeGame]: (typeof games)[Id]['secrets'] extends 'roles' ? Id : never;
}[ArcadeGame];

export const TABLE_FACTS: Record<ArcadeGame, TableFacts> = games;
