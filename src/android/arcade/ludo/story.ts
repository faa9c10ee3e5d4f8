// What a match of Ludo tells.
import { counted, type Pair } from '@/design/sentence';
import type { LudoEvent } from './rules';

type Happening = Pick<LudoEvent, 'kind' | 'dice' | 'told'>;

const stepsOf = (dice: number): Pair => [
  dice === 1 ? '{dice} space' : '{dice} spaces',
  counted(dice, 'خطوة', 'خطوتين', '{dice} خطوات', '{dice} خطوة'),
  { dice },
];

/** The log is long and sent whole, so what happens at every turn is told from its kind and its die alone. */
export function toldOf({ kind, dice = 0, told }: Happening): Pair | undefined {
  if (told) return told;
  const usual: Partial<Record<LudoEvent['kind'], Pair>> = {
    forfeit_three_sixes: ['Rolled three 6s — turn forfeited!', 'ثلاث ستات، وراح الدور!'],
    no_move: ['Rolled {dice} — no legal moves.', 'الرمية {dice}، وما فيه حركة.', { dice }],
    roll: ['Rolled a {dice}.', 'الرمية {dice}.', { dice }],
    move: ['Moved {steps}.', 'القطعة مشت {steps}.', { steps: stepsOf(dice) }],
    home: ['Token reached Home! Bonus roll!', 'قطعة وصلت البيت! رمية زيادة!'],
  };
  return usual[kind];
}

/** A move that is more than some steps of one's own. */
export function moveTold(entered: boolean, helping: boolean, dice: number): Pair | undefined {
  if (!helping) return entered ? ['Entered the board!', 'نزلت قطعة على اللوحة!'] : undefined;
  return entered
    ? ["Entered partner's piece!", 'نزلت قطعة الخوي!']
    : ['Moved partner {steps}.', 'قطعة الخوي مشت {steps}.', { steps: stepsOf(dice) }];
}
