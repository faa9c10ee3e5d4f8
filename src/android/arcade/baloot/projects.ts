/*
 * Finds the projects in a hand, takes the seats' decisions to show them, and settles which team's
 * projects count. Detection turns cards into project records with a raw value for comparing and
 * game points for scoring. The declared ones are compared across the table, and the team holding
 * the best one keeps all that it declared. resolveProjects has to run before winningProjects,
 * which filters by the team stored there and gives an empty list while that is null.
 */
import {
  BALOOT_RANKS,
  BALOOT_SUITS,
  type BalootCard,
  type BalootMode,
  type BalootSuit,
  balootCardId,
  balootSeatOrder,
  balootTeamOf,
} from '@/android/arcade/baloot/cards';
import {
  type BalootProject,
  type BalootProjectType,
  type BalootState,
  logged,
} from '@/android/arcade/baloot/state';
import type { Seat, StepResult } from '@/android/arcade/seats';
import type { Pair } from '@/design/sentence';

/**
 * `raw` ranks projects against each other and is the base of their game points; BALOOT has 0
 * because its points are fixed.
 */
const KINDS: Record<BalootProjectType, { label: Pair; raw: number }> = {
  sira: { label: ['SIRA', 'سرا'], raw: 20 },
  fifty: { label: ['50', 'خمسين'], raw: 50 },
  hundred: { label: ['100', 'مية'], raw: 100 },
  four_hundred: { label: ['400', 'أربعمية'], raw: 200 },
  baloot: { label: ['BALOOT', 'بلوت'], raw: 0 },
};

export const projectCalled = (type: BalootProjectType): Pair => KINDS[type].label;
export const balootProjectLabel = (type: BalootProjectType): string => projectCalled(type)[0];

/**
 * A tenth of the raw value, doubled in Sun: a 50 gives 5 in Hokum and 10 in Sun, a 400 gives 200 *
 * 2 / 10 = 40. BALOOT is 2 whatever the mode.
 */
export function balootProjectPoints(type: BalootProjectType, mode: BalootMode): number {
  if (type === 'baloot') return 2;
  return (KINDS[type].raw * (mode === 'sun' ? 2 : 1)) / 10;
}

/** The projects that are declared and compared; King and Queen of trump stand apart. */
export const declarable = (projects: BalootProject[] = []): BalootProject[] =>
  projects.filter((project) => project.type !== 'baloot');

export function detectBalootProjects(
  cards: BalootCard[],
  mode: BalootMode,
  trumpSuit: BalootSuit | null,
  seat: Seat = 0,
): BalootProject[] {
  const projects: BalootProject[] = [];
  const held = new Set(cards.map((card) => card.id));
  const add = (type: BalootProjectType, cardIds: string[], suit: BalootSuit | null, highIndex: number) =>
    projects.push({
      type,
      seat,
      raw: KINDS[type].raw,
      points: balootProjectPoints(type, mode),
      cardIds,
      suit,
      highIndex,
      length: cardIds.length,
    });

  for (const suit of BALOOT_SUITS) {
    let run: string[] = [];
    // One step past the Ace closes a run that ends there.
    for (let index = 0; index <= BALOOT_RANKS.length; index += 1) {
      const id = index < BALOOT_RANKS.length ? balootCardId(BALOOT_RANKS[index], suit) : '';
      if (held.has(id)) {
        run.push(id);
        continue;
      }
      // The run ended one step back, hence `index - 1`: Q K A closes at index 8 and has highIndex
      // 7. Five or more cards in a row make a single 100.
      if (run.length >= 3) {
        add(run.length === 3 ? 'sira' : run.length === 4 ? 'fifty' : 'hundred', run, suit, index - 1);
      }
      // A new array, not an emptied one, because the project just added keeps the old one as its
      // `cardIds`.
      run = [];
    }
  }

  // Four 7s, 8s or 9s are worth nothing. Cards already used in a run count again here: J Q K of
  // hearts with all four Jacks gives a SIRA and a 100.
  for (const rank of ['10', 'J', 'Q', 'K', 'A'] as const) {
    const four = cards.filter((card) => card.rank === rank).map((card) => card.id);
    if (four.length < 4) continue;
    add(rank === 'A' && mode === 'sun' ? 'four_hundred' : 'hundred', four, null, BALOOT_RANKS.indexOf(rank));
  }

  if (mode === 'hokum' && trumpSuit) {
    const pair = [balootCardId('K', trumpSuit), balootCardId('Q', trumpSuit)];
    if (pair.every((id) => held.has(id))) add('baloot', pair, trumpSuit, BALOOT_RANKS.indexOf('K'));
  }
  return projects;
}

/** Positive when `a` beats `b`; between equals the holder nearer the dealer's left wins. */
export function compareProjects(a: BalootProject, b: BalootProject, dealer: Seat): number {
  const order = balootSeatOrder(dealer);
  // Raw value decides, then the highest rank, then the seat. The seat terms are swapped because a
  // lower place in the order is better: with dealer 1, seat 2 beats seat 3. Length is not
  // compared.
  return a.raw - b.raw || a.highIndex - b.highIndex || order.indexOf(b.seat) - order.indexOf(a.seat);
}

const declaredProjects = (state: BalootState): BalootProject[] =>
  state.activeSeats
    .filter((seat) => state.projectDeclarations[seat] === true)
    .flatMap((seat) => declarable(state.projects[seat]));

/** The team with the best declared project wins the comparison. */
export function resolveProjects(state: BalootState): BalootState {
  // An equal or weaker project leaves the current best in place.
  const best = declaredProjects(state).reduce<BalootProject | null>(
    (top, project) => (top && compareProjects(project, top, state.dealer) <= 0 ? top : project),
    null,
  );
  // With nothing declared `best` is null and so is the winning team. The test is on the project,
  // so team 0 is not lost as a falsy value.
  return { ...state, projectsResolved: true, projectWinnerTeam: best && balootTeamOf(best.seat) };
}

/** The projects that count: all that the winning team declared, both partners' alike. */
export const winningProjects = (state: BalootState): BalootProject[] =>
  declaredProjects(state).filter((project) => balootTeamOf(project.seat) === state.projectWinnerTeam);

export const projectsCalled = (projects: BalootProject[], between = ' + '): Pair => [
  projects.map(({ type }) => balootProjectLabel(type)).join(between),
  projects.map(({ type }) => projectCalled(type)[1]).join(between),
];

export function applyBalootDeclareProjects(
  state: BalootState,
  seat: Seat,
  declare: boolean,
  actorName: string,
  now: number = Date.now(),
): StepResult<BalootState> {
  if (state.phase !== 'play' || state.tricks.length > 0) {
    return { state, error: 'Projects are declared on the first trick.' };
  }
  // Until its first card a seat may change its mind, whoever's turn it is; the latest answer
  // replaces the one before.
  if (state.currentTrick.some((play) => play.seat === seat)) {
    return { state, error: 'You already played your first card.' };
  }
  const projects = declarable(state.projects[seat]);
  if (declare && projects.length === 0) return { state, error: 'No projects to declare.' };

  const next = { ...state, projectDeclarations: { ...state.projectDeclarations, [seat]: declare } };
  // Declining leaves no line in the log.
  if (!declare) return { state: next };
  const line: Pair = [
    '{name} declared {projects}',
    '{name}: إعلان {projects}',
    { name: actorName, projects: projectsCalled(projects) },
  ];
  return { state: logged(next, line, seat, now) };
}
