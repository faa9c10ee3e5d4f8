/*
 * Pins the rules of birthDateFrom to a fixed day, 26 December 2026, so that the expected ages do
 * not change with the calendar.
 */
import { expect, test } from 'vitest';
import { westernDigits } from '../digits';
import { birthDateFrom } from './birthday';

const now = new Date(2026, 11, 26, 12);
const birth = (day: string, month: string, year: string) => birthDateFrom({ day, month, year }, now);

test('a birthday counts from its own day on', () => {
  expect(birth('26', '12', '2005')).toEqual({ value: '2005-12-26', age: 21 });
  expect(birth('27', '12', '2005')?.age).toBe(20);
  expect(birth('7', '3', '2001')?.value).toBe('2001-03-07');
});

// 29 February 2001 rolls over to 1 March and is refused; an empty month counts as 0; 1900 would
// make 126 years, 2027 minus one.
test.each([
  ['29', '2', '2001'],
  ['31', '4', '2000'],
  ['1', '13', '2000'],
  ['0', '5', '2000'],
  ['1', '', '2000'],
  ['1', '1', '99'],
  ['1', '1', '1900'],
  ['1', '1', '2027'],
])('%s/%s/%s is no birthday', (day, month, year) => {
  expect(birth(day, month, year)).toBeUndefined();
});

test('digits of either Arabic set are typed as 0 to 9', () => {
  expect(westernDigits('٢٠-۰۵ x7')).toBe('20057');
});
