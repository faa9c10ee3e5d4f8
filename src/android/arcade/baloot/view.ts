/*
 * Turns the full state of a table into what one viewer may see. The secret fields are split off,
 * the rest is passed on as it is, and counts, the viewer's own cards and the public part of the
 * projects are added in place of what was held back. A spectator gets the same shape with the
 * personal parts empty or null.
 */
import type { BalootCard } from '@/android/arcade/baloot/cards';
import { declarable, winningProjects } from '@/android/arcade/baloot/projects';
import type {
  BalootProject,
  BalootProjectType,
  BalootState,
  BalootTrick,
} from '@/android/arcade/baloot/state';
import { getLegalBalootCardIds } from '@/android/arcade/baloot/tricks';
import type { Seat } from '@/android/arcade/seats';

/**
 * These names must match those split off in the redaction function: a field of the state that is
 * not taken out there travels to each viewer with the rest.
 */
type Hidden = 'hands' | 'kitty' | 'tricks' | 'projects' | 'projectDeclarations' | 'balootAnnounced';

/** What one seat, or a spectator, may see of a table. */
export interface BalootView extends Omit<BalootState, Hidden> {
  handCounts: Record<Seat, number>;
  myHand: BalootCard[];
  /**
   * Empty for a spectator, and also while it is another seat's turn.
   */
  legalCardIds: string[];
  kittyCount: number;
  /**
   * Only the latest completed trick is shown; of the earlier ones just their number is given.
   */
  lastTrick: BalootTrick | null;
  /** Completed tricks of this hand. */
  trickNumber: number;
  myProjects: BalootProject[];
  myProjectDeclaration: boolean | null;
  /** The kinds are public once declared, their cards only if they win. */
  declaredProjects: { seat: Seat; type: BalootProjectType }[];
  /**
   * Stays empty until the projects are resolved.
   */
  revealedProjects: BalootProject[];
}

export function redactBalootStateForViewer(state: BalootState, viewerSeat: Seat | null): BalootView {
  const { hands, kitty, tricks, projects, projectDeclarations, balootAnnounced, ...open } = state;
  // A seat that is not active at this table is treated as a spectator, so no hand is looked up for
  // it.
  const viewer = viewerSeat !== null && state.activeSeats.includes(viewerSeat) ? viewerSeat : null;
  // The spread comes first, so that the later entries replace its values: balootSeat, for one,
  // reads null until it has been announced.
  return {
    ...open,
    handCounts: Object.fromEntries(state.activeSeats.map((seat) => [seat, hands[seat].length])),
    myHand: viewer === null ? [] : [...hands[viewer]],
    legalCardIds: viewer === null ? [] : getLegalBalootCardIds(state, viewer),
    kittyCount: kitty.length,
    lastTrick: tricks.at(-1) ?? null,
    trickNumber: tricks.length,
    myProjects: viewer === null ? [] : [...(projects[viewer] ?? [])],
    myProjectDeclaration: viewer === null ? null : projectDeclarations[viewer],
    declaredProjects: state.activeSeats
      .filter((seat) => projectDeclarations[seat] === true)
      .flatMap((seat) => declarable(projects[seat]).map(({ type }) => ({ seat, type }))),
    revealedProjects: state.projectsResolved ? winningProjects(state) : [],
    balootSeat: balootAnnounced ? state.balootSeat : null,
    autoPlaySeats: state.autoPlaySeats ?? [],
    forfeitedSeats: state.forfeitedSeats ?? [],
  };
}
