export interface BootstrapAnswers {
  sealEngraving?: 'tone' | 'white';
  memorialAvatars?: string[];
  needsBirthDate?: boolean;
  answered?: { gender?: boolean };
  locale?: string;
  confirmCity?: string;
}

/** What an account has not told yet, and for which account generation that was read. */
export interface DueQuestions {
  birthDate: boolean;
  gender: boolean;
  locale: string;
  owner: number;
}

export function dueQuestions(answers: BootstrapAnswers, owner: number): DueQuestions | undefined {
  const birthDate = answers.needsBirthDate === true;
  const gender = answers.answered?.gender === false;
  return birthDate || gender ? { birthDate, gender, locale: answers.locale || 'en', owner } : undefined;
}
