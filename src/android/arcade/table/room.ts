// A table as the table screen and the boards know it, whether the server keeps it or this phone.
import { type Pair, sentence, type Value, withoutMarks } from '@/design/sentence';
import { type ArcadeGame, isOnlineOnly } from '../catalogue';
import { calledHere, type Seat, type Team, type Told } from '../seats';

export const ROOMS = '/api/mobile/arcade/rooms';

/** The address of a table, by its id or by the code that a player typed. */
export const roomPath = (id: string): string => `${ROOMS}/${encodeURIComponent(id)}`;

export interface ArcadeSeat {
  seatIndex: Seat;
  /** None for a bot, and on this phone. */
  userId: string | null;
  name: string;
  username?: string;
  avatarUrl: string | null;
  isBot: boolean;
  isHost: boolean;
  teamIndex: Team | null;
  blockedByMe?: boolean;
  /** Gave up the match. The rules of some games count a partner among those who forfeited, who only lost with them. */
  hasLeft?: boolean;
}

export interface MatchTiming {
  startedAtMs: number;
  finishedAtMs: number | null;
  serverNowMs: number;
}

export type RoomStatus = 'lobby' | 'playing' | 'finished' | 'canceled';

export type VoiceMode = 'all' | 'team';

export interface RoomVoice {
  roomName: string;
  voiceModMuted: boolean;
  /** Muted because they are out of the match, and by no moderator. */
  onlyListens?: boolean;
  /** Back from the Storyteller's booth: the town hears the viewer again once they have unmuted. */
  hushed?: boolean;
  myMode?: VoiceMode;
}

/** Lets one seated player into their voice room, once. */
export interface VoiceGrant {
  configured: boolean;
  url?: string;
  token?: string;
  roomName?: string;
}

/** What can be read of any game's view without knowing the game. */
export interface TableState {
  phase: string;
  /** In a lobby, the rules that the host chose. */
  mode?: string | null;
  turnDeadlineAt?: number | null;
  autoPlaySeats?: Seat[];
  forfeitedSeats?: Seat[];
  /** Mafia only. */
  myAlive?: boolean;
}

/** `State` is the game's view for this viewer, such as `BalootView`. */
export interface ArcadeRoom<State = TableState> {
  id: string;
  code: string;
  game: string;
  hostUserId: string;
  maxPlayers: number;
  /** Even seats play against odd ones. */
  teamMode: boolean;
  /** Rises with every change that the viewer may see. */
  version: number;
  /** Rises only with what everybody at the table may know. */
  openVersion?: number;
  status: RoomStatus;
  /** The occupied seats. */
  seats: ArcadeSeat[];
  /** Every place at the table, the open ones too. */
  activeSeats?: Seat[];
  canJoin: boolean;
  canStart: boolean;
  canDelete?: boolean;
  isPrivate?: boolean;
  allowSpectators?: boolean;
  postId?: string;
  /** The name of the person who tells the story, where one does. */
  storyteller?: string;
  /** Coins that every person pays when the match starts. */
  entryFee?: number;
  shareUrl?: string;
  /** None before the match starts. */
  matchTiming?: MatchTiming;
  serverNowMs?: number;
  turnSeat: Seat;
  winnerSeat: Seat | null;
  winnerTeam: Team | null;
  /** Online: false for a result over people who never moved. */
  counts?: boolean;
  /** None for a spectator, -1 for the Storyteller. */
  mySeat: Seat | null;
  isMyTurn: boolean;
  state: State;
  voice?: RoomVoice;
  /** Tile Run only. */
  turnDeadlineAt?: number | null;
  autoPlaySeats?: Seat[];
  /** Ludo only: the tokens that the viewer may move, and whose they are. */
  legalTokens?: number[];
  controllingSeat?: Seat;
  /** On this phone only: the whole match, hidden hands included. Never shown. */
  secret?: unknown;
}

/** A verb with its fields. They come from other devices, so whoever reads a field checks it. */
export interface TableMove {
  action: string;
  [field: string]: unknown;
}

export type SeatAction = 'move' | 'add_bot' | 'remove_bot';

/** What the table screen plays against. */
export interface TableSource {
  /** None until the first room arrives. */
  table: ArcadeRoom | null;
  /** The last failure, in the server's or the rules' words. */
  error: string | null;
  /** Online: an action is on its way. On this phone: a bot is to move. */
  busy: boolean;
  offline: boolean;
  /** `unasked`: the phone makes it by itself, so nobody is told of a refusal. */
  play(move: TableMove, unasked?: boolean): void;
  start(fillBots: boolean, mode?: string): void;
  join(): void;
  seat(action: SeatAction, seatIndex: Seat): void;
  rematch: (() => void) | null;
  /** Online: reads the room now. */
  retry(): void;
}

/** What every board receives. */
export interface BoardProps<State = TableState> {
  table: ArcadeRoom<State>;
  width: number;
  /** It is the viewer's turn and the source is not busy. */
  enabled: boolean;
  busy: boolean;
  offline: boolean;
  play(move: TableMove): void;
  /** Online only: the viewer picked a player, to nudge or report. */
  onPlayer?(seat: ArcadeSeat): void;
}

export interface TileRunMenuEntry {
  label: string;
  run(): void;
  destructive?: boolean;
  /** Something unread waits behind it, which the menu's own button shows too. */
  isNew?: boolean;
}

/** Tile Run takes the whole screen, so it is handed what the page would have shown around it. */
export interface FullScreenBoardProps<State = TableState>
  extends Omit<BoardProps<State>, 'width' | 'enabled'> {
  notice: string | null;
  menu: TileRunMenuEntry[];
}

export const ENTRY_FEES = [0, 100, 250, 500] as const;
export const TURN_SECONDS = [15, 30, 60] as const;

export interface NewRoomRequest {
  game: ArcadeGame;
  /** Left out for the games whose size the server decides. */
  maxPlayers?: number;
  teamMode: boolean;
  fillBots: boolean;
  isPrivate: boolean;
  mode?: string;
  allowSpectators: boolean;
  spectatorAudience: 'friends' | 'inner_circle';
  entryFee: (typeof ENTRY_FEES)[number];
  turnTimeSec: (typeof TURN_SECONDS)[number];
}

export interface SentStart {
  fillBots: boolean;
  /** The rules, where a game has several. */
  mode?: string;
}

export interface SentSeat {
  action: SeatAction;
  seatIndex: Seat;
}

/** The table's post in the timeline. */
export interface SentInvitation {
  audience: 'friends';
  allowSpectators: boolean;
}

export type SentVoice = { mode: VoiceMode } | { micMuted: boolean };

export type TableChatChannel = 'town' | 'evil' | 'whisper' | 'storyteller';

export interface SentTableMessage {
  channel: TableChatChannel;
  body: string;
  /** Whom a whisper was written for. */
  recipientSeat?: Seat | null;
  /** Whose phone it rings. */
  nudgeSeat?: Seat;
}

export interface TableChatMessage {
  id: string;
  channel: TableChatChannel | 'system';
  body: string;
  senderSeat: Seat | null;
  senderName: string;
}

export const REPORT_REASONS = ['inappropriate', 'harassment', 'spam', 'other'] as const;
export type ReportReason = (typeof REPORT_REASONS)[number];

export type RoomSafetyReport =
  | { action: 'report_room'; reason: ReportReason }
  | { action: 'report_player'; targetUserId: string; reason: ReportReason }
  | { action: 'report_message'; messageId: string; reason: ReportReason }
  | { action: 'block'; targetUserId: string };

/** Nobody is on turn then: the match waits until somebody asks for the next deal. */
export const betweenRounds = (phase: string | undefined): boolean =>
  phase === 'round_end' || phase === 'hand_over' || phase === 'hand_end';

/** Whatever tells that somebody acts by night would tell who they are. */
export const isNight = (game: string, phase: string | undefined): boolean =>
  isOnlineOnly(game) && (phase === 'night' || phase === 'night_review');

/**
 * Whether the phone may say that it is the viewer's turn. By night that would give its player away to whoever looks at
 * it; only the Storyteller has no secret.
 */
export const isOpenlyOnTurn = ({
  isMyTurn,
  mySeat,
  game,
  state,
}: Pick<ArcadeRoom, 'isMyTurn' | 'mySeat' | 'game' | 'state'>): boolean =>
  isMyTurn && (mySeat === -1 || !isNight(game, state.phase));

/** A move that the others must not learn of, so that the phone may not even buzz for it. */
export const isSecret = ({ game, state }: ArcadeRoom, { action, declare }: TableMove): boolean =>
  isNight(game, state.phase) || (action === 'declare_projects' && !declare);

/** Friends share one phone: the view follows the turn, and nobody is "you". */
export const isPassAndPlay = ({ seats }: ArcadeRoom, offline: boolean): boolean =>
  offline && !seats.some(({ isBot }) => isBot);

export const seatAt = (room: ArcadeRoom<unknown>, seat: Seat | null): ArcadeSeat | undefined =>
  room.seats.find(({ seatIndex }) => seatIndex === seat);

/** The match may go on without the viewer, and all that is left to them is to go. */
export const isOutOfMatch = ({ status, state, mySeat }: ArcadeRoom): boolean =>
  state.forfeitedSeats?.some((seat) => seat === mySeat) || (status === 'playing' && state.myAlive === false);

/** The room with its bots named in the reader's language. */
export const inLanguage = (room: ArcadeRoom, arabic: boolean): ArcadeRoom => ({
  ...room,
  seats: room.seats.map((seat) => {
    const name = seat.isBot ? calledHere(seat.name) : seat.name;
    return typeof name === 'string' ? seat : { ...seat, name: withoutMarks(sentence(name, arabic)) };
  }),
});

const LONGEST_NAME = 18;

/** For a line of one row, which would else be cut off before it comes to the point. */
export function briefly(name: string): string {
  const letters = [...name];
  return letters.length > LONGEST_NAME
    ? `${letters
        .slice(0, LONGEST_NAME - 1)
        .join('')
        .trimEnd()}…`
    : name;
}

/** A player who has left the table is known by the number of the seat. */
export const seatName = (room: ArcadeRoom<unknown>, seat: Seat): string =>
  briefly(seatAt(room, seat)?.name ?? `#${seat + 1}`);

/** The rules write this behind the name of whom they play for. */
const AUTO = ' (Auto)';

function named(value: Value): Value {
  if (typeof value !== 'string') return value;
  if (value.endsWith(AUTO)) {
    return ['{name} (Auto)', '{name} (تلقائي)', { name: named(value.slice(0, -AUTO.length)) }];
  }
  const name = calledHere(value);
  return typeof name === 'string' ? briefly(name) : name;
}

/** For a line about somebody at the table, where the room still has the bots' English names. */
export const calledAt = ({ isBot, name }: ArcadeSeat): Value => (isBot ? named(name) : briefly(name));

/** What has happened, as it is shown: in a row of its own, with everybody called as they are at the table. */
export function eventLine({ text, told }: Told): Pair {
  if (!told) return [text, text];
  const [en, ar, values = {}] = told;
  return [en, ar, Object.fromEntries(Object.entries(values).map(([key, value]) => [key, named(value)]))];
}

/** The others in playing order, from whoever sits next to the viewer. A spectator sees everybody. */
export const seatsAfter = (seats: ArcadeSeat[], viewer: Seat | null): ArcadeSeat[] => {
  const own = seats.findIndex(({ seatIndex }) => seatIndex === viewer);
  return own < 0 ? seats : [...seats.slice(own + 1), ...seats.slice(0, own)];
};
