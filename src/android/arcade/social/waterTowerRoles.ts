// Who takes part in a Water Tower match: the roles in their fixed order, and the side each is on.

export type WaterTowerTeam = 'good' | 'evil';
export type WaterTowerKind = 'townsfolk' | 'outsider' | 'minion' | 'demon';

export interface WaterTowerRole {
  name: string;
  kind: WaterTowerKind;
  ability: string;
}

const role = (kind: WaterTowerKind, name: string, ability: string): WaterTowerRole => ({
  name,
  kind,
  ability,
});

export const WATER_TOWER_ROLES = {
  witness: role(
    'townsfolk',
    'Witness',
    'On the first night, learn that one of two players is a particular Townsfolk.',
  ),
  scout: role(
    'townsfolk',
    'Scout',
    'On the first night, learn that one of two players is a particular Minion.',
  ),
  seer: role(
    'townsfolk',
    'Seer',
    'On the first night, learn how many pairs of neighboring players are Evil.',
  ),
  empath: role('townsfolk', 'Empath', 'Each night, learn how many of your living neighbors are Evil.'),
  oracle: role(
    'townsfolk',
    'Oracle',
    'Each night, choose two players. Learn whether either registers as the Demon.',
  ),
  caretaker: role(
    'townsfolk',
    'Caretaker',
    "After an execution, learn the executed player's role that night.",
  ),
  warden: role('townsfolk', 'Warden', 'Each night after the first, protect another player from the Demon.'),
  marksman: role(
    'townsfolk',
    'Marksman',
    'Once per game during the day, publicly choose a player. If they are the Demon, they die.',
  ),
  watchman: role('townsfolk', 'Watchman', 'If you die at night, choose a player and learn their role.'),
  deluded: role('outsider', 'Deluded', 'You believe you are a Townsfolk and receive unreliable information.'),
  martyr: role('outsider', 'Martyr', 'If you die by execution, Evil wins.'),
  saboteur: role('minion', 'Saboteur', 'Each night, poison one player through the following day.'),
  heir: role('minion', 'Heir', 'If the Demon dies with at least five players alive, become the Demon.'),
  phantom: role(
    'demon',
    'Phantom',
    'Each night after the first, kill a player. If you kill yourself, another Minion can become the Demon.',
  ),
};

export type WaterTowerRoleId = keyof typeof WATER_TOWER_ROLES;

export const ROLE_IDS = Object.keys(WATER_TOWER_ROLES) as WaterTowerRoleId[];

export const rolesOfKind = (kind: WaterTowerKind): WaterTowerRoleId[] =>
  ROLE_IDS.filter((id) => WATER_TOWER_ROLES[id].kind === kind);

export function waterTowerTeam(roleId: WaterTowerRoleId): WaterTowerTeam {
  const { kind } = WATER_TOWER_ROLES[roleId];
  return kind === 'minion' || kind === 'demon' ? 'evil' : 'good';
}
