// Who takes part in a Water Tower match: the roles in their fixed order, and the side each is on.
import type { Pair } from '@/design/sentence';

/**
 * Holds the table of roles and derives the rest from it: the ids, the lists by kind and the side
 * of each role. The deal draws from the lists by kind, while the night reads names, kinds and
 * ability texts. The order of the table matters, since the false clues of the night take the first
 * role that fits.
 */
export type WaterTowerTeam = 'good' | 'evil';
/**
 * Finer than the team: the deal counts Townsfolk, Outsiders and Minions separately, though the
 * first two share a side.
 */
export type WaterTowerKind = 'townsfolk' | 'outsider' | 'minion' | 'demon';

/** Whom one wins with, for the holder of such a role: few of their names tell it. */
export const SIDES: Record<WaterTowerKind, Pair> = {
  townsfolk: ['Good', 'مع الخير'],
  outsider: ['Good', 'مع الخير'],
  minion: ['Evil', 'مع الشر'],
  demon: ['Demon', 'الشيطان'],
};

export interface WaterTowerRole {
  name: string;
  kind: WaterTowerKind;
  /**
   * The English half of duty, which the night also shows as the prompt for choosing seats.
   */
  ability: string;
  /** The ability for its reader. Names are English for all, for players claim them in front of each other. */
  duty: Pair;
}

/**
 * Takes the two texts as one tuple, so that ability and the first entry of duty are always the
 * same string.
 */
const role = (
  kind: WaterTowerKind,
  name: string,
  ...duty: [ability: string, arabic: string]
): WaterTowerRole => ({
  name,
  kind,
  ability: duty[0],
  duty,
});

/**
 * A new entry joins the deal through its kind alone, but one that acts at night also needs its
 * case in the night's rules. Removing one can leave a deal short: nine players use both Outsiders,
 * ten use both Minions.
 */
export const WATER_TOWER_ROLES = {
  witness: role(
    'townsfolk',
    'Witness',
    'On the first night, learn that one of two players is a particular Townsfolk.',
    'أول ليلة تعرف عن لاعبين إن واحد منهم له دور معيّن من أهل البلدة.',
  ),
  scout: role(
    'townsfolk',
    'Scout',
    'On the first night, learn that one of two players is a particular Minion.',
    'أول ليلة تعرف عن لاعبين إن واحد منهم له دور معيّن من أعوان الشيطان.',
  ),
  seer: role(
    'townsfolk',
    'Seer',
    'On the first night, learn how many pairs of neighboring players are Evil.',
    'أول ليلة تعرف كم مرة يجلس شريرين جنب بعض.',
  ),
  empath: role(
    'townsfolk',
    'Empath',
    'Each night, learn how many of your living neighbors are Evil.',
    'كل ليلة تعرف كم واحد من جيرانك الأحياء شرير.',
  ),
  oracle: role(
    'townsfolk',
    'Oracle',
    'Each night, choose two players. Learn whether either registers as the Demon.',
    'كل ليلة اختار لاعبين اثنين، وتعرف إذا كان واحد منهم يبان لك إنه الشيطان.',
  ),
  caretaker: role(
    'townsfolk',
    'Caretaker',
    "After an execution, learn the executed player's role that night.",
    'إذا انعدم أحد بالنهار، تعرف دوره في نفس الليلة.',
  ),
  warden: role(
    'townsfolk',
    'Warden',
    'Each night after the first, protect another player from the Demon.',
    'كل ليلة بعد الليلة الأولى، احمِ لاعب غيرك من الشيطان لين يطلع الفجر.',
  ),
  marksman: role(
    'townsfolk',
    'Marksman',
    'Once per game during the day, publicly choose a player. If they are the Demon, they die.',
    'مرة وحدة في اللعبة، اختار لاعب بالنهار قدام الكل. إذا كان الشيطان يموت.',
  ),
  watchman: role(
    'townsfolk',
    'Watchman',
    'If you die at night, choose a player and learn their role.',
    'إذا متّ بالليل، اختار أي لاعب من اللي على الطاولة وتعرف وش دوره بالضبط.',
  ),
  deluded: role(
    'outsider',
    'Deluded',
    'You believe you are a Townsfolk and receive unreliable information.',
    'تحسب نفسك من أهل البلدة، والمعلومات اللي توصلك ما ينوثق فيها.',
  ),
  martyr: role('outsider', 'Martyr', 'If you die by execution, Evil wins.', 'إذا انعدمت يفوز الشر.'),
  saboteur: role(
    'minion',
    'Saboteur',
    'Each night, poison one player through the following day.',
    'كل ليلة سمّم لاعب واحد، ويبقى مسموم لين يخلص النهار اللي بعدها.',
  ),
  heir: role(
    'minion',
    'Heir',
    'If the Demon dies with at least five players alive, become the Demon.',
    'إذا مات الشيطان وفيه خمسة أحياء على الأقل، تصير أنت الشيطان.',
  ),
  phantom: role(
    'demon',
    'Phantom',
    'Each night after the first, kill a player. If you kill yourself, another Minion can become the Demon.',
    'كل ليلة بعد الليلة الأولى، اقتل لاعب. وإذا قتلت نفسك، ممكن يصير واحد ثاني من أعوانك هو الشيطان.',
  ),
};

/**
 * Works because the table has no type annotation; declared as a record of strings, it would let
 * any string pass as a role.
 */
export type WaterTowerRoleId = keyof typeof WATER_TOWER_ROLES;

/**
 * Keeps the order in which the table is written, Witness first. The cast is needed because
 * Object.keys is typed as plain strings.
 */
export const ROLE_IDS = Object.keys(WATER_TOWER_ROLES) as WaterTowerRoleId[];

/**
 * Returns a new array on each call, so a caller may reorder it without touching ROLE_IDS.
 */
export const rolesOfKind = (kind: WaterTowerKind): WaterTowerRoleId[] =>
  ROLE_IDS.filter((id) => WATER_TOWER_ROLES[id].kind === kind);

/**
 * Depends on the role passed in: isEvil gives the true one, so a Deluded is good, and an Heir who
 * becomes the Phantom stays evil.
 */
export function waterTowerTeam(roleId: WaterTowerRoleId): WaterTowerTeam {
  const { kind } = WATER_TOWER_ROLES[roleId];
  return kind === 'minion' || kind === 'demon' ? 'evil' : 'good';
}
