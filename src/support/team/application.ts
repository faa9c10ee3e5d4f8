/*
 * Keeps the wording, types and client-side rules for applying to the team. Each choice is a table
 * from an id to its English and Arabic text, in that order, and the form's types are derived from
 * the table keys, so a new table entry widens the form type too. A form starts as `BLANK_FORM`, is
 * checked by `formProblem` and is shaped by `formToSend`, which does no checking itself.
 * `closedText` turns a refusal reason into a sentence.
 */
import type { Pair } from '@/design/sentence';
export const TEAM_APPLICATIONS = '/api/mobile/team-applications';

export const TEAM_ROLES = {
  cs: {
    title: ['Customer Support', 'دعم العملاء'],
    detail: ["Answer members' tickets.", 'الرد على تذاكر الأعضاء.'],
  },
  dev: {
    title: ['Dev team', 'فريق التطوير'],
    detail: [
      'AI, cybersecurity, data and fixing bugs.',
      'الذكاء الاصطناعي والأمن السيبراني والبيانات وإصلاح الأخطاء.',
    ],
  },
  staff: {
    title: ['Specialist', 'متخصص'],
    detail: ['Help with projects in your field.', 'ساعد في مشاريع تخصصك.'],
  },
} as const;

export const TEAM_TRACKS = {
  business: ['Business development and marketing', 'تطوير الأعمال والتسويق'],
  data: ['Data and analytics', 'البيانات والتحليل'],
  ai: ['AI', 'الذكاء الاصطناعي'],
  security: ['Cybersecurity', 'الأمن السيبراني'],
} as const;

export const TEAM_SKILLS = {
  it: ['IT', 'تقنية المعلومات'],
  lms: ['Learning systems', 'أنظمة التعلم'],
  erp: ['ERP', 'ERP'],
  ai: ['AI', 'الذكاء الاصطناعي'],
  security: ['Cybersecurity', 'الأمن السيبراني'],
  data: ['Data', 'البيانات'],
  marketing: ['Marketing', 'التسويق'],
} as const;

export const TEAM_YEARS = {
  under_1: ['Under 1 year', 'أقل من سنة'],
  '1_3': ['1–3 years', '١–٣ سنوات'],
  '3_plus': ['3+ years', '٣+ سنوات'],
} as const;

export const TEAM_HOURS = {
  '1_3': ['1–3 hours', '١–٣ ساعات'],
  '4_7': ['4–7 hours', '٤–٧ ساعات'],
  '8_plus': ['8+ hours', '٨+ ساعات'],
} as const;

export const TEAM_LANGUAGES = {
  ar: ['Arabic', 'العربية'],
  en: ['English', 'الإنجليزية'],
  other: ['Other', 'غيرها'],
} as const;

/**
 * Keyed by plain string, so a reason without an entry still compiles and is left to the fallback
 * in `closedText`.
 */
const TEAM_CLOSED_REASONS: Record<string, Pair> = {
  already_team: ["You're already on the Zemb team.", 'أنت من فريق زمب.'],
  under_age: ['Add your birth date in Profile first.', 'أضف تاريخ ميلادك في الملف الشخصي أول.'],
  enforcement: ["This account can't apply.", 'هذا الحساب ما يقدر يقدّم.'],
};

/**
 * A missing reason becomes an empty string, finds no entry and gets the general sentence, as does
 * an unknown reason.
 */
export const closedText = (reason = ''): Pair =>
  TEAM_CLOSED_REASONS[reason] ?? ['Applications are closed right now.', 'التقديم مقفل حالياً.'];

/**
 * `Object.keys` is typed as plain strings, hence the cast. Ids come in the order written:
 * `under_1`, `1_3`, `3_plus`. A purely numeric key such as `'1'` would jump to the front.
 */
export const idsOf = <Table extends object>(table: Table) => Object.keys(table) as (keyof Table)[];

export const LONGEST_REASON = 280;
export const LONGEST_LINK = 300;

export interface TeamApplication {
  id: string;
  /** Any other state is a refusal. */
  status: 'pending' | 'accepted' | 'withdrawn' | (string & {});
  role: string;
  /** Empty until the oath is sworn. */
  oathAcceptedAt: string;
}

export interface Oath {
  titleEn: string;
  titleAr: string;
  bodyEn: string;
  bodyAr: string;
}

export interface TeamApplicationState {
  application: TeamApplication | null;
  oath: Oath | null;
  canApply: boolean;
  reason?: string;
}

export interface TeamApplicationForm {
  role: keyof typeof TEAM_ROLES;
  /** Only specialists send one. */
  track: keyof typeof TEAM_TRACKS | null;
  experience: (keyof typeof TEAM_SKILLS)[];
  experienceYears: keyof typeof TEAM_YEARS | null;
  hours: keyof typeof TEAM_HOURS | null;
  languages: (keyof typeof TEAM_LANGUAGES)[];
  reason: string;
  link: string;
}

export interface SentOath {
  action: 'acceptOath';
  applicationId: string;
}

/**
 * Role, track and language are chosen already, yet this form fails `formProblem` at once because
 * `experience` is empty.
 */
export const BLANK_FORM: TeamApplicationForm = {
  role: 'cs',
  track: 'business',
  experience: [],
  experienceYears: null,
  hours: null,
  languages: ['ar'],
  reason: '',
  link: '',
};

/** The first rule that the form breaks. The server asks the same. */
export function formProblem(form: TeamApplicationForm): Pair | null {
  // An empty list counts as unanswered, just like null. The track is not asked about here.
  if (!form.experience.length || !form.experienceYears || !form.hours || !form.languages.length) {
    return ['Answer every question.', 'جاوب على كل الأسئلة.'];
  }
  // Outer spaces don't count: nine letters with spaces around them are still refused.
  if (form.reason.trim().length < 10) {
    return ['Tell us in a line why you want to join.', 'قل لنا بسطر ليش تبي تنضم.'];
  }
  if (!/^(https:\/\/|$)/i.test(form.link.trim())) {
    return ['The link must start with https://.', 'الرابط لازم يبدأ بـ https://\u200e.'];
  }
  return null;
}

/** The screen keeps a track for a return to the specialists; no other team is sent one. */
export const formToSend = (form: TeamApplicationForm): TeamApplicationForm => ({
  ...form,
  track: form.role === 'staff' ? form.track : null,
  link: form.link.trim(),
});
