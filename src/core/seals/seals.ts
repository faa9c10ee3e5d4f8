import type { CopyChooser } from '@/design/copy';
import type { Pair } from '@/design/sentence';
/** The roles that a profile shows as small seals, by the names the server sends. */
export const SEALS = {
  admin: { en: 'Admin', ar: 'مسؤول', tint: '#6425C8' },
  it: { en: 'IT Staff', ar: 'فريق التقنية', tint: '#28DF59' },
  moderator: { en: 'Moderator', ar: 'مشرف', tint: '#3887EB' },
  dev: { en: 'Dev Team', ar: 'فريق التطوير', tint: '#F2811D' },
  cs: { en: 'Customer Support', ar: 'دعم العملاء', tint: '#8FA3BF' },
  staff: { en: 'Staff', ar: 'طاقم زمب', tint: '#B79CF0' },
  team: { en: 'Zemb Team', ar: 'فريق زمب', tint: '#5B21B6' },
  investor: { en: 'Investor', ar: 'مستثمر', tint: '#006C35' },
  prime: { en: 'Zemb Primes', ar: 'زمب برايمز', tint: '#C81E1E' },
  tester: { en: 'Tester', ar: 'مُختبِر', tint: '#0D9488' },
  figure: { en: 'Public Figure', ar: 'شخصية عامة', tint: '#17161A' },
  throne: { en: 'Zemb Founder', ar: 'مؤسس زمب', tint: '#17161A' },
  godmother: { en: 'Zemb Godmother', ar: 'عرّابة زمب', tint: '#15BEB1' },
  'godmother-wand': { en: 'Zemb Godmother', ar: 'عرّابة زمب', tint: '#F2B830' },
};

export type Seal = keyof typeof SEALS;

export interface ShownSeal {
  seal: Seal;
  /** From 1; only on the first seal of a member that can have one. */
  grade?: number;
}

export const isSeal = (name: string): name is Seal => Object.hasOwn(SEALS, name);

const officers: Pair[] = [
  ['Lieutenant', 'ملازم'],
  ['Captain', 'نقيب'],
  ['Major', 'رائد'],
];
const soldiers: Pair[] = [
  ['Private First Class', 'جندي أول'],
  ['Corporal', 'عريف'],
  ['Sergeant', 'رقيب'],
];

const GRADE = 'grade-';
const graded: readonly Seal[] = ['moderator', 'dev', 'cs', 'staff'];

/** The seals to draw for a member, whose list may also hold a grade for one of them: "grade-2". */
export function shownSeals(seals: readonly string[] = []): ShownSeal[] {
  const grade = Number(seals.find((name) => name.startsWith(GRADE))?.slice(GRADE.length));
  const shown = [...new Set(seals)].filter(isSeal);
  const bearer = grade ? shown.find((seal) => graded.includes(seal)) : undefined;
  return shown.map((seal) => (seal === bearer ? { seal, grade } : { seal }));
}

function rank(seal: Seal, grade: number): Pair {
  if (seal === 'staff') return ['Grade {grade}', 'الدرجة {grade}', { grade }];
  const ranks = seal === 'moderator' ? officers : soldiers;
  return ranks[Math.min(2, Math.max(0, Math.ceil(grade) - 1))];
}

/** A seal's name for the reader whose `copy` (of `useCopy`) is given. */
export function sealLabel({ seal, grade }: ShownSeal, copy: CopyChooser['copy']): string {
  const name = copy(SEALS[seal].en, SEALS[seal].ar);
  return grade ? `${name} · ${copy(...rank(seal, grade))}` : name;
}

export const sealTint = (seal: string): string => (isSeal(seal) ? SEALS[seal].tint : '#888');
