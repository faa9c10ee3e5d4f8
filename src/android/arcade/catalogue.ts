// Every arcade game: its id on the wire, its names, and what a table of it looks like.
import type { Pair } from '@/design/sentence';

/** The games played at a table with seats, in the order in which a new table offers them. */
export const ARCADE_GAMES = [
  'baloot',
  'dominoes',
  'whist',
  'zemb_one',
  'ludo',
  'tile_run',
  'chess',
  'wizards_chess',
  'dots',
  'connect_four',
  'tictactoe',
  'mafia',
  'watertower',
] as const;

export const SOLO_GAMES = [
  'solitaire',
  'sudoku',
  'game2048',
  'snake',
  'tetris',
  'minesweeper',
  'candy',
  'blockblast',
  'pacman',
  'triple',
  'loop',
  'flow',
  'jump_run',
] as const;

export type ArcadeGame = (typeof ARCADE_GAMES)[number];
export type SoloGame = (typeof SOLO_GAMES)[number];
export type Game = ArcadeGame | SoloGame;

export const GAME_NAMES: Record<Game, Pair> = {
  dominoes: ['Dominoes', 'دومينو'],
  baloot: ['Baloot', 'بلوت'],
  whist: ['Whist', 'ويست'],
  zemb_one: ['Zemb One', 'زمب وان'],
  ludo: ['Zemb Dice', 'زمب دايس'],
  tile_run: ['Tile Run', 'تايل رن'],
  chess: ['Chess', 'شطرنج'],
  wizards_chess: ["Wizard's Chess", 'شطرنج السحرة'],
  dots: ['Dots', 'نقاط ومربعات'],
  connect_four: ['Connect 4', 'أربعة في صف'],
  tictactoe: ['Tic-Tac-Toe', 'إكس أو'],
  mafia: ['Mafia', 'مافيا'],
  watertower: ['BOTC', 'BOTC'],
  solitaire: ['Solitaire', 'سوليتير'],
  game2048: ['2048', '٢٠٤٨'],
  snake: ['Snake', 'الثعبان'],
  tetris: ['Stack Drop', 'تساقط المكعبات'],
  candy: ['Gem Pop', 'فرقعة الجواهر'],
  pacman: ['Dot Chomp', 'آكل النقاط'],
  triple: ['Trio Match', 'طابق ثلاثة'],
  loop: ['Loop Sort', 'فرز السير'],
  flow: ['Pixel Flow', 'سيل البكسل'],
  blockblast: ['Grid Fit', 'ركّب المكعبات'],
  minesweeper: ['Minefield', 'حقل الألغام'],
  sudoku: ['Sudoku', 'سودوكو'],
  jump_run: ['Zemb Run', 'زمب رن'],
};

export const GAME_SUMMARIES: Record<Game, Pair> = {
  dominoes: ['Regular to 100 or American to 150 · 2–4 players', 'عادي لين ١٠٠ أو أمريكي لين ١٥٠ · ٢ إلى ٤'],
  baloot: ['2v2 Saudi Baloot · Sun & Hokum · to 152', 'بلوت سعودي ٢ ضد ٢ · صن وحكم · لين ١٥٢'],
  whist: ['2v2 partnership tricks · Classic or Bid', '٢ ضد ٢ بالشراكة · كلاسيك أو مزايدة'],
  zemb_one: [
    'Match colour or rank · call ONE on your last card',
    'طابق اللون أو الرقم · وقول وان على آخر ورقة',
  ],
  ludo: ['Race four chips home · 2–4P or 2v2', 'وصّل قطعك الأربع للبيت · ٢ إلى ٤ أو ٢ ضد ٢'],
  tile_run: ['Sets and runs of 3+ tiles · clear your rack', 'مجموعات وسلاسل من ٣ فأكثر · فضّي رفّك'],
  chess: ['Full rules · against a bot or a friend', 'القوانين كاملة · ضد روبوت أو صاحبك'],
  wizards_chess: ['Chess with spells, wards and runes', 'شطرنج بتعاويذ ودروع ورموز'],
  dots: ['Close boxes for extra turns · 2–4 players', 'سكّر المربعات وخذ دور زيادة · ٢ إلى ٤'],
  connect_four: ['Drop four in a row · against a bot or a friend', 'أربعة ورا بعض · ضد روبوت أو صاحبك'],
  tictactoe: ['3×3 · against a bot or a friend', '٣×٣ · ضد روبوت أو صاحبك'],
  mafia: ['Mafia, Doctor & Detective · online · 5–12', 'مافيا ودكتور ومحقق · أونلاين · ٥ إلى ١٢'],
  watertower: ['Social deduction with a Storyteller · online · 5–10', 'لعبة خداع وراوي · أونلاين · ٥ إلى ١٠'],
  solitaire: ['Klondike · draw one or three', 'كلوندايك · اسحب ورقة أو ثلاث'],
  game2048: ['Slide and merge tiles to 2048 and beyond', 'حرّك وادمج المربعات لين ٢٠٤٨ وأكثر'],
  snake: ['Swipe to steer through ten stages', 'اسحب توجّه وعدّي عشر مراحل'],
  tetris: ['10×20 stack drop with hold and wall kicks', 'رصّ المكعبات وامسح الخطوط'],
  candy: ['Match three with chain cascades', 'طابق ثلاث وسوِّ سلاسل'],
  pacman: ['Clear the maze past four ghosts', 'نظّف المتاهة من أربع أشباح'],
  triple: ['Match three tokens into the dock', 'طابق ثلاث قطع في الخانات'],
  loop: ['Sort colour cargo off the moving loop', 'افرز الألوان من السير المتحرك'],
  flow: ['Launch colour shooters around the mosaic', 'أطلق القاذفات الملونة حول الرسمة'],
  blockblast: ['Fit pieces to clear lines', 'ركّب القطع وامسح الخطوط'],
  minesweeper: ['Tap to dig · hold to flag · chord numbers', 'اضغط تحفر · طوّل تعلّم'],
  sudoku: ['9×9 logic puzzle · notes and hints', 'لغز ٩×٩ · ملاحظات وتلميحات'],
  jump_run: [
    '8-bit side-scrolling platformer · 4 worlds · portrait handheld',
    'مغامرة منصات كلاسيكية · ٤ عوالم · تحكم يدوي',
  ],
};

/** A rule variant: what the server is told, and how it is called. The first of a game is its default. */
export type RulesOption = readonly [value: string, en: string, ar: string];

/** The variants that online tables offer. */
export const GAME_RULES: Partial<Record<ArcadeGame, readonly RulesOption[]>> = {
  dominoes: [
    ['classic', 'Regular · 2 ends', 'عادي · طرفين'],
    ['all_fives', 'American · 4 ends', 'أمريكي · ٤ أطراف'],
  ],
  whist: [
    ['classic', 'Classic · to 7', 'كلاسيك · لين ٧'],
    ['bid', 'Bid · to 10', 'مزايدة · لين ١٠'],
  ],
};

export const OFFLINE_RULES: Partial<Record<ArcadeGame, readonly RulesOption[]>> = {
  ...GAME_RULES,
  dots: [
    ['5', '5×5', '٥×٥'],
    ['4', '4×4', '٤×٤'],
    ['6', '6×6', '٦×٦'],
  ],
  tictactoe: [
    ['classic', '3×3', '٣×٣'],
    ['infinity', 'Infinity', 'بلا نهاية'],
    ['quad', '4×4', '٤×٤'],
  ],
};

const among = (games: readonly string[], id: string) => games.includes(id);

export const isArcadeGame = (id: string): id is ArcadeGame => among(ARCADE_GAMES, id);
export const isSoloGame = (id: string): id is SoloGame => among(SOLO_GAMES, id);
export const isGame = (id: string): id is Game => isArcadeGame(id) || isSoloGame(id);

/** Exactly two seats. */
export const isDuel = (id: string) => among(['chess', 'wizards_chess', 'connect_four', 'tictactoe'], id);
/** Always four seats in two teams. */
export const isFixedTeams = (id: string) => among(['whist', 'baloot'], id);
/** Two against two is offered on this phone. */
export const hasOfflineTeams = (id: string) => among(['zemb_one', 'ludo'], id);
export const isOnlineOnly = (id: string) => among(['mafia', 'watertower'], id);
/** Friends who pass one phone would see each other's hands, so it is always played against bots there. */
export const hasHiddenHands = (id: string) =>
  among(['tile_run', 'dominoes', 'whist', 'baloot', 'zemb_one'], id);

/** The server's switches; none while they load. */
export type GameFlags = Readonly<Record<string, unknown>> | null | undefined;

/** Games are on until the server switches them off, except the one that it must switch on. */
export function gameOn(id: string, flags: GameFlags): boolean {
  const flag = flags?.[`game_${id}`];
  return id === 'jump_run' ? flag === true : flag !== false;
}

export const soloGamesFor = (flags: GameFlags): SoloGame[] => SOLO_GAMES.filter((id) => gameOn(id, flags));

/** Wizard's chess is played where a table of it exists, but no new one is offered. */
export const tableGamesFor = (flags: GameFlags): ArcadeGame[] =>
  ARCADE_GAMES.filter((id) => id !== 'wizards_chess' && gameOn(id, flags));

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
