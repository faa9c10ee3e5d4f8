/** The minimum age of a member in whole years. */
export const MIN_AGE = 21;

/** A birthday as typed: each part holds only the digits 0 to 9. */
export interface BirthdayInput {
  day: string;
  month: string;
  year: string;
}

export const NO_BIRTHDAY: BirthdayInput = { day: '', month: '', year: '' };

export interface BirthDate {
  /** "YYYY-MM-DD". */
  value: string;
  /** Whole years on the day of the check. */
  age: number;
}

/** The date that was typed, when there is such a day and somebody alive could be born on it. */
export function birthDateFrom(input: BirthdayInput, now: Date = new Date()): BirthDate | undefined {
  const [day, month, year] = [Number(input.day), Number(input.month), Number(input.year)];
  if (input.year.length !== 4 || day === 0 || month === 0) return undefined;

  const date = new Date(0);
  date.setUTCFullYear(year, month - 1, day);
  const exists =
    date.getUTCFullYear() === year && date.getUTCMonth() === month - 1 && date.getUTCDate() === day;
  if (!exists) return undefined;

  const thisMonth = now.getMonth() + 1;
  const reached = thisMonth > month || (thisMonth === month && now.getDate() >= day);
  const age = now.getFullYear() - year - (reached ? 0 : 1);
  if (age < 0 || age > 120) return undefined;
  return { value: `${input.year}-${String(month).padStart(2, '0')}-${String(day).padStart(2, '0')}`, age };
}
