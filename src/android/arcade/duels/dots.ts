/*
 * Holds the state of a dots-and-boxes match and the rules that change it. Lines and boxes are flat
 * lists, and the geometry helpers turn a line into its boxes and a box into its four sides.
 * `applyDotsMove` checks a move, claims the line, uses those helpers to find completed boxes, and
 * then keeps the turn, passes it or ends the match. Nothing writes into the state it was given:
 * changed lists are replaced, so earlier states stay valid.
 */
import {
  eventLog,
  type GameStateCommon,
  liveSeats,
  type Seat,
  seatsForPlayerCount,
  type Team,
  TURN_TIMEOUT_MS,
  teamIndexOf,
  teamLabel,
} from '../seats';

export const DOTS_GRID_BOXES = 5;
/**
 * Five boxes in a row need six rows of five horizontal lines, which makes 30. The vertical lines
 * are the same in number, so the board has 60 lines.
 */
export const DOTS_H_EDGE_COUNT = DOTS_GRID_BOXES * (DOTS_GRID_BOXES + 1);
export const DOTS_V_EDGE_COUNT = DOTS_H_EDGE_COUNT;
export const DOTS_TOTAL_EDGES = DOTS_H_EDGE_COUNT + DOTS_V_EDGE_COUNT;
export const DOTS_TOTAL_BOXES = DOTS_GRID_BOXES * DOTS_GRID_BOXES;

const EVENTS_KEPT = 8;

/** A horizontal or a vertical line, numbered row by row. */
export interface DotsEdge {
  kind: 'h' | 'v';
  index: number;
}

/** Lines and boxes hold -1 while free, else the seat that drew or completed them. */
export interface DotsState extends GameStateCommon {
  phase: 'play' | 'finished';
  /** Boxes per side. */
  gridSize: number;
  /**
   * Horizontal lines come in `gridSize + 1` rows of `gridSize`, vertical ones in `gridSize` rows
   * of `gridSize + 1`.
   */
  hEdges: number[];
  vEdges: number[];
  boxes: number[];
  scores: Record<Seat, number>;
  lastEdge: (DotsEdge & { seat: Seat }) | null;
}

/**
 * A missing or zero size falls back to the standard board.
 */
export const gridSizeOf = (state: DotsState): number => state.gridSize || DOTS_GRID_BOXES;

export const edgesOf = (state: DotsState, kind: DotsEdge['kind']): number[] =>
  kind === 'h' ? state.hEdges : state.vEdges;

/** The one or two boxes beside a line: above before below, left before right. */
export function adjacentBoxesForEdge({ kind, index }: DotsEdge, size: number): number[] {
  // A row of vertical lines has one more entry than a row of boxes. At size 4, v6 is row 1, column
  // 1, which gives box 5 and its left neighbour 4.
  const perRow = kind === 'h' ? size : size + 1;
  const row = Math.floor(index / perRow);
  const column = index % perRow;
  const box = row * size + column;
  // At the border one of the two boxes does not exist. At size 4, h18 lies in row 4 below the last
  // boxes, so only box 14 remains.
  if (kind === 'h') return [row > 0 ? box - size : -1, row < size ? box : -1].filter((at) => at >= 0);
  return [column > 0 ? box - 1 : -1, column < size ? box : -1].filter((at) => at >= 0);
}

/** Top, bottom, left, right. */
export function sidesOfBox(box: number, size: number): DotsEdge[] {
  // Each row of boxes above adds one extra vertical line, so the index shifts by the row: box 5 at
  // size 4 has v6 on its left and v7 on its right.
  const left = box + Math.floor(box / size);
  return [
    { kind: 'h', index: box },
    { kind: 'h', index: box + size },
    { kind: 'v', index: left },
    { kind: 'v', index: left + 1 },
  ];
}

export const drawnSides = (state: DotsState, box: number): number =>
  sidesOfBox(box, gridSizeOf(state)).filter(({ kind, index }) => edgesOf(state, kind)[index] >= 0).length;

export function createInitialDotsState(
  playerCount: number,
  options: { teamMode?: boolean; activeSeats?: readonly Seat[]; nowMs?: number } = {},
): DotsState {
  const { teamMode = false, activeSeats: given = [], nowMs } = options;
  // Given seats are freed of duplicates and sorted, because their order is the turn order and also
  // settles ties.
  const chosen =
    given.length > 0 ? [...new Set(given)].sort((a, b) => a - b) : seatsForPlayerCount(playerCount);
  // Team mode always seats all four, whatever count or seats were passed.
  const activeSeats = teamMode ? [0, 1, 2, 3] : chosen;
  return {
    gridSize: DOTS_GRID_BOXES,
    activeSeats,
    teamMode,
    hEdges: Array(DOTS_H_EDGE_COUNT).fill(-1),
    vEdges: Array(DOTS_V_EDGE_COUNT).fill(-1),
    boxes: Array(DOTS_TOTAL_BOXES).fill(-1),
    scores: Object.fromEntries(activeSeats.map((seat) => [seat, 0])),
    turnSeat: activeSeats[0],
    phase: 'play',
    winnerSeat: null,
    winnerTeam: null,
    turnCount: 0,
    lastEdge: null,
    events: [],
    turnDeadlineAt: nowMs === undefined ? null : nowMs + TURN_TIMEOUT_MS,
    autoPlaySeats: [],
    forfeitedSeats: [],
  };
}

export const dotsTeamScore = (state: DotsState, team: number): number =>
  state.activeSeats
    .filter((seat) => teamIndexOf(seat) === team)
    .reduce((sum, seat) => sum + state.scores[seat], 0);

/** The next seat in turn order that has not left. */
export function nextActiveSeat(state: DotsState, seat: Seat): Seat {
  const position = state.activeSeats.indexOf(seat);
  // The seats after this one come first, then those from the start, with the seat itself last. For
  // seats 0, 1, 2 and seat 1 the order is 2, 0, 1, so a seat left alone gets the turn back.
  const following = [...state.activeSeats.slice(position + 1), ...state.activeSeats.slice(0, position + 1)];
  return following.find((other) => !state.forfeitedSeats.includes(other)) ?? seat;
}

export const withDotsEvent = eventLog<DotsState>(EVENTS_KEPT);

/**
 * Ends the match for a whole team, which is represented by its first active seat. Clearing the
 * deadline stops the turn from running on.
 */
export const withDotsTeamWinner = (state: DotsState, winnerTeam: Team): DotsState => ({
  ...state,
  phase: 'finished',
  winnerTeam,
  winnerSeat: state.activeSeats.find((seat) => teamIndexOf(seat) === winnerTeam) ?? null,
  turnDeadlineAt: null,
});

/** Ends the match. There is no draw: a tie goes to the earlier seat, or to team A. */
export function withDotsWinner(state: DotsState): DotsState {
  if (state.teamMode) {
    return withDotsTeamWinner(state, dotsTeamScore(state, 0) >= dotsTeamScore(state, 1) ? 0 : 1);
  }
  const live = liveSeats(state);
  // Only seats still playing compete, so a leaver with the most boxes does not win; if none is
  // left, all are compared. The strict comparison keeps the earlier seat on a tie.
  const winnerSeat = (live.length > 0 ? live : state.activeSeats).reduce((best, seat) =>
    state.scores[seat] > state.scores[best] ? seat : best,
  );
  return { ...state, phase: 'finished', winnerSeat, winnerTeam: null, turnDeadlineAt: null };
}

/**
 * Draws one line for the seat on turn. A refusal returns the given state itself with an error, so
 * a caller can tell by identity that nothing happened. The actor's name is used only in the event
 * texts.
 */
export function applyDotsMove(
  state: DotsState,
  seat: Seat,
  kind: DotsEdge['kind'],
  index: number,
  actorName: string,
  now: number = Date.now(),
): { state: DotsState; completedBoxes: number; error?: string } {
  const refuse = (error: string) => ({ state, completedBoxes: 0, error });
  const size = gridSizeOf(state);
  if (state.phase !== 'play') return refuse('Match has already finished.');
  if (seat !== state.turnSeat) return refuse('It is not your turn.');
  // This must come before the next check: an index outside the list reads `undefined`, which is
  // not `>= 0` and would pass as a free line.
  if (!Number.isInteger(index) || index < 0 || index >= size * (size + 1)) return refuse('Invalid edge.');
  if (edgesOf(state, kind)[index] >= 0) return refuse('That line is already claimed.');

  const claimed = edgesOf(state, kind).map((owner, at) => (at === index ? seat : owner));
  // This is a shallow copy, so the fields set below belong to the new state, while lists and
  // scores have to be replaced and not written into.
  let next: DotsState = { ...state, [kind === 'h' ? 'hEdges' : 'vEdges']: claimed };
  // The sides are counted in `next`, which already has the new line, while ownership is read from
  // the old state. One line completes none, one or two boxes.
  const completed = adjacentBoxesForEdge({ kind, index }, size).filter(
    (box) => state.boxes[box] < 0 && drawnSides(next, box) === 4,
  );
  next.boxes = state.boxes.map((owner, box) => (completed.includes(box) ? seat : owner));
  next.scores = { ...state.scores, [seat]: state.scores[seat] + completed.length };
  next.turnCount += 1;
  next.lastEdge = { kind, index, seat };
  const gain = completed.length === 1 ? '1 box' : `${completed.length} boxes`;
  const text = completed.length > 0 ? `${actorName} claimed ${gain}! +Turn` : `${actorName} drew a line`;
  next = withDotsEvent(next, text, seat, now);

  // A box is owned once its four sides are drawn, so no free box means no free line either. Until
  // then a completed box keeps the turn, and each line starts a fresh deadline.
  if (next.boxes.some((owner) => owner < 0)) {
    if (completed.length === 0) next.turnSeat = nextActiveSeat(next, seat);
    next.turnDeadlineAt = now + TURN_TIMEOUT_MS;
  } else {
    next = withDotsWinner(next);
    const { winnerTeam, winnerSeat } = next;
    const result =
      winnerTeam === null ? `${actorName} finishes the board!` : `${teamLabel(winnerTeam)} WINS!`;
    // The closing event belongs to the winner, who need not be the one who drew the last line.
    next = withDotsEvent(next, result, winnerSeat ?? seat, now);
  }
  return { state: next, completedBoxes: completed.length };
}
