// A text in both languages takes its names and numbers as values. Views word it by `useCopy`, code outside a view by
// `inReadersLanguage`, and the server, which knows no published texts, by `sentence` itself.
import { holdsRightToLeft, withoutValues } from './scripts';

/** `{name}` in a line stands for the value of that name. A pair may be a value too, and is shown in the line's language. */
export type Pair = readonly [en: string, ar: string, values?: Values];
export type Value = string | number | Pair;
export interface Values {
  readonly [name: string]: Value;
}

type Choose = (en: string, ar: string, arabic: boolean) => string;

const built: Choose = (en, ar, arabic) => (arabic ? ar : en);

/** A letter, or a sign whose number would slip to its other side: "+5" reads "5+" among Arabic words, and "5♥" "♥5". */
const leftToRight = /[A-Za-z\u00aa-\u02b8\u0370-\u058f]|^[^\d\s\u0590-\u08ff]\d|\d[♠♣♥♦]/;

/**
 * A value for a line of one direction. One that runs against it would turn the whole line, or trade places with the
 * numbers and signs beside it, and so is set apart by marks. Views call it only for a value drawn in its own style.
 */
export function setApart(value: string, arabic: boolean): string {
  const turns = arabic ? leftToRight.test(withoutValues(value)) : holdsRightToLeft(value);
  return turns ? `\u2068${value}\u2069` : value;
}

export function sentence([en, ar, values]: Pair, arabic: boolean, choose = built): string {
  const line = choose(en, ar, arabic);
  if (!values) return line;
  return line.replace(/\{(\w+)\}/g, (blank, name: string) => {
    const value = values[name];
    if (value === undefined) return blank;
    return setApart(typeof value === 'object' ? sentence(value, arabic, choose) : String(value), arabic);
  });
}

/** From 3 to 10 Arabic counts a thing by its plural, and from 11 on by its singular again. */
export const isFew = (count: number): boolean => count % 100 >= 3 && count % 100 <= 10;

/** The Arabic for so many of a thing. One and two are told by the word itself, without their number. */
export function counted(count: number, one: string, two: string, few: string, many: string): string {
  if (count === 1 || count === 2) return count === 1 ? one : two;
  return isFew(count) ? few : many;
}

/** A line that stands in English for every reader. */
export const english = (line: string, values: Values): string => sentence([line, line, values], false);

/** For texts that are spoken, sent or compared: nobody sees the marks there, and they would count as letters. */
export const withoutMarks = (text: string): string => text.replace(/[\u200e\u200f\u2066-\u2069]/g, '');
