// What one viewer may see of a match. Roles, answers and information stay with those they belong to until
// the match is over; only the human Storyteller sees everything.
import type { Seat } from '../seats';
import { EVIL_KNOWS_FROM } from './channels';
import { nightItemId, STORYTELLER_SEAT } from './waterTower';
import { hasAnswered, nightPrompt, type WaterTowerNightPrompt } from './waterTowerNight';
import {
  WATER_TOWER_ROLES,
  type WaterTowerKind,
  type WaterTowerRoleId,
  type WaterTowerTeam,
  waterTowerTeam,
} from './waterTowerRoles';
import {
  isEvil,
  playerAt,
  type WaterTowerInboxEntry,
  type WaterTowerNightItem,
  type WaterTowerNomination,
  type WaterTowerPlayer,
  type WaterTowerState,
} from './waterTowerState';

/**
 * Three fields are there for every viewer; the rest of the player is optional, because playerView
 * adds it only for a viewer who sees everything. A missing field therefore means withheld, not
 * unset.
 */
export type WaterTowerPlayerView = Pick<WaterTowerPlayer, 'seatIndex' | 'alive' | 'ghostVoteUsed'> &
  Partial<WaterTowerPlayer> & {
    /**
     * False also stands for "not yours to know": another player's answer is reported as not given
     * until the viewer sees everything.
     */
    hasSubmittedNight: boolean;
    activeWhisperWith: Seat | null;
  };

/**
 * Extends the whole player, so it must reach nobody but a viewer who sees everything. The team
 * follows the true role, never the perceived one.
 */
export interface WaterTowerGrimoireEntry extends WaterTowerPlayer {
  trueRoleId: WaterTowerRoleId;
  trueRoleName: string;
  perceivedRoleId: WaterTowerRoleId;
  team: WaterTowerTeam;
  /**
   * The player's own reminder tokens together with those that grimoireEntry derives from the
   * state, without duplicates.
   */
  tokens: string[];
}

export interface WaterTowerNightItemView extends WaterTowerNightItem {
  id: string;
  roleName: string;
  playerChoiceSeats: Seat[];
  suggestedText: string;
  overrideText: string | null;
}

/** Only for the human Storyteller, and for everybody once the match is over. */
type StorytellerView = Pick<
  WaterTowerState,
  | 'nightActions'
  | 'redHerringSeat'
  | 'demonBluffs'
  | 'poisonedSeat'
  | 'protectedSeat'
  | 'executedSeat'
  | 'readySeats'
  | 'dayDeadlineAt'
  | 'stBoothSeat'
  | 'turnCount'
> & { grimoire: WaterTowerGrimoireEntry[]; grimoireQueue: WaterTowerNightItemView[] };

/**
 * Copied for every viewer as they stand, but for the chronicle, which stays an empty list until
 * the viewer sees everything.
 */
type PublicFields = Pick<
  WaterTowerState,
  | 'pacing'
  | 'storytellerMode'
  | 'scriptId'
  | 'phase'
  | 'dayNumber'
  | 'phaseDeadlineAt'
  | 'nominatedSeats'
  | 'nominatorSeats'
  | 'publicLog'
  | 'winnerTeam'
  | 'winnerReason'
  | 'chronicle'
>;

/**
 * The Storyteller's part is partial: for an ordinary viewer its keys are absent altogether, so a
 * reader has to allow for undefined.
 */
export interface WaterTowerView extends PublicFields, Partial<StorytellerView> {
  players: WaterTowerPlayerView[];
  /**
   * The role the viewer believes to hold. Where it differs from the true one, nothing in here
   * tells so.
   */
  myRole: {
    id: WaterTowerRoleId;
    name: string;
    alignment: WaterTowerKind;
    team: WaterTowerTeam;
    ability: string;
  } | null;
  myNightInbox: WaterTowerInboxEntry[];
  myNeedsNightAction: boolean;
  /** Has called for the nominations today. */
  myReady: boolean;
  myNightPrompt: WaterTowerNightPrompt | null;
  /** Whom the viewer has chosen tonight. */
  myNightChoice: Seat[];
  /**
   * Null for a viewer who is not evil. In a small match an evil viewer still gets the object, but
   * with an empty team.
   */
  evilInfo: {
    evilTeam: { seatIndex: Seat; roleId: WaterTowerRoleId; roleName: string }[];
    bluffs: string[];
  } | null;
  /** A missing nominator or nominee is -1. */
  nomination: (WaterTowerNomination & { nominatorSeat: Seat; nomineeSeat: Seat }) | null;
  activeWhispers: [Seat, Seat][];
}

const nameOf = (role: WaterTowerRoleId) => WATER_TOWER_ROLES[role].name;

/** The viewer is a seat, -1 for the human Storyteller, or null for a spectator. */
export function projectWaterTowerState(state: WaterTowerState, viewer: Seat | null): WaterTowerView {
  // The Storyteller's seat alone is not enough: unless the mode is human, that viewer sees no more
  // than a spectator until the match is finished.
  const seesAll =
    state.phase === 'finished' || (viewer === STORYTELLER_SEAT && state.storytellerMode === 'human');
  // Undefined for a viewer without a player, and then the viewer's own fields below fall back to
  // null, false or an empty list.
  const me = playerAt(state, viewer);
  const prompt = me ? nightPrompt(state, me) : null;
  // Fields are named one by one instead of spreading the state, so a field added to the state
  // stays hidden until somebody lists it here. Spreading false adds no keys, which is how the
  // Storyteller's part drops out for the others.
  return {
    pacing: state.pacing,
    storytellerMode: state.storytellerMode,
    scriptId: state.scriptId,
    phase: state.phase,
    dayNumber: state.dayNumber,
    phaseDeadlineAt: state.phaseDeadlineAt,
    players: state.players.map((player) => playerView(state, player, viewer, seesAll)),
    myRole: me ? roleView(me.perceivedRole) : null,
    myNightInbox: me?.nightInbox ?? [],
    myNeedsNightAction: me !== undefined && prompt !== null && !hasAnswered(state, me),
    myNightPrompt: prompt,
    myNightChoice: (me && state.nightActions[me.seatIndex]) ?? [],
    myReady: me !== undefined && state.readySeats.includes(me.seatIndex),
    evilInfo: me && isEvil(me) ? evilInfo(state, me) : null,
    nomination: nominationView(state.nomination),
    nominatedSeats: state.nominatedSeats,
    nominatorSeats: state.nominatorSeats,
    publicLog: state.publicLog,
    activeWhispers: state.activeWhispers.map(({ seats }) => seats),
    winnerTeam: state.winnerTeam,
    winnerReason: state.winnerReason,
    chronicle: seesAll ? state.chronicle : [],
    ...(seesAll && storytellerView(state)),
  };
}

/**
 * Works out one player as seen by one viewer. Anything new that is secret belongs behind seesAll
 * or behind the comparison with the viewer's own seat.
 */
function playerView(
  state: WaterTowerState,
  player: WaterTowerPlayer,
  viewer: Seat | null,
  seesAll: boolean,
): WaterTowerPlayerView {
  const { seatIndex, alive, ghostVoteUsed } = player;
  // Whispers are public as to who talks with whom: this looks up the pair that holds the seat and
  // later takes the other one of it, or null if there is none.
  const whisper = state.activeWhispers.find(({ seats }) => seats.includes(seatIndex));
  return {
    ...(seesAll && player),
    seatIndex,
    alive,
    ghostVoteUsed,
    ...(seatIndex === viewer && { usedDayAbility: player.usedDayAbility }),
    // Only some roles act at night: who has answered would give them away.
    hasSubmittedNight: (seesAll || seatIndex === viewer) && hasAnswered(state, player),
    activeWhisperWith: whisper?.seats.find((seat) => seat !== seatIndex) ?? null,
  };
}

/**
 * The caller passes the perceived role, so name, team and ability all tell the same story to a
 * player who is mistaken about the role.
 */
function roleView(id: WaterTowerRoleId): WaterTowerView['myRole'] {
  const { name, kind, ability } = WATER_TOWER_ROLES[id];
  return { id, name, alignment: kind, team: waterTowerTeam(id), ability };
}

/**
 * Called only for an evil viewer. The team lists true roles and includes the viewer; the bluffs go
 * to the phantom alone, whatever the size of the match.
 */
function evilInfo(state: WaterTowerState, me: WaterTowerPlayer): WaterTowerView['evilInfo'] {
  // With fewer players than the threshold, evil players do not learn of each other, so the list is
  // left empty.
  const known = state.players.length >= EVIL_KNOWS_FROM ? state.players.filter(isEvil) : [];
  return {
    evilTeam: known.map(({ seatIndex, trueRole }) => ({
      seatIndex,
      roleId: trueRole,
      roleName: nameOf(trueRole),
    })),
    bluffs: me.trueRole === 'phantom' ? state.demonBluffs.map(nameOf) : [],
  };
}

/**
 * Null only when there is neither a nominee nor a vote on the block. With no nominee but 4 votes
 * on the block, the nomination is still shown, with nomineeSeat -1. Seat 0 survives, since only a
 * missing seat is replaced.
 */
function nominationView(nomination: WaterTowerNomination): WaterTowerView['nomination'] {
  const { nominatorSeat, nomineeSeat, onTheBlockVotes } = nomination;
  if (nomineeSeat === null && onTheBlockVotes === 0) return null;
  return { ...nomination, nominatorSeat: nominatorSeat ?? -1, nomineeSeat: nomineeSeat ?? -1 };
}

/**
 * Holds every secret of the match, so it is called only behind seesAll.
 */
function storytellerView(state: WaterTowerState): StorytellerView {
  const { nightActions, redHerringSeat, demonBluffs, poisonedSeat, protectedSeat, executedSeat } = state;
  const { readySeats, dayDeadlineAt, stBoothSeat, turnCount } = state;
  return {
    nightActions,
    grimoire: state.players.map((player) => grimoireEntry(state, player)),
    grimoireQueue: state.grimoireQueue.map((item) => nightItemView(state, item)),
    redHerringSeat,
    demonBluffs,
    poisonedSeat,
    protectedSeat,
    executedSeat,
    readySeats,
    dayDeadlineAt,
    stBoothSeat,
    turnCount,
  };
}

function grimoireEntry(state: WaterTowerState, player: WaterTowerPlayer): WaterTowerGrimoireEntry {
  const { seatIndex, trueRole, perceivedRole } = player;
  // A fresh set, so the tokens added below never reach the player in the state, and one that is
  // already there is not shown twice.
  const tokens = new Set(player.reminderTokens);
  if (trueRole === 'deluded') tokens.add('deluded');
  if (seatIndex === state.poisonedSeat) tokens.add('poisoned');
  if (seatIndex === state.protectedSeat) tokens.add('protected');
  if (seatIndex === state.redHerringSeat) tokens.add('red_herring');
  return {
    ...player,
    trueRoleId: trueRole,
    trueRoleName: nameOf(trueRole),
    perceivedRoleId: perceivedRole,
    team: waterTowerTeam(trueRole),
    tokens: [...tokens],
  };
}

/**
 * Shows a queued night item with both its suggested text and what the Storyteller made of it. The
 * override is null when nothing is resolved yet, and also when the resolution has the same text as
 * the suggestion.
 */
function nightItemView(state: WaterTowerState, item: WaterTowerNightItem): WaterTowerNightItemView {
  const suggestedText = item.suggestedResolution.text;
  const chosenText = item.resolution?.text ?? suggestedText;
  return {
    ...item,
    id: nightItemId(state, item),
    roleName: nameOf(item.roleId),
    playerChoiceSeats: state.nightActions[item.seatIndex] ?? [],
    suggestedText,
    overrideText: chosenText === suggestedText ? null : chosenText,
  };
}
