import { expect, it } from 'vitest';
import { offeredGenderAudiences } from './audiences';

it.each<[Parameters<typeof offeredGenderAudiences>, string[]]>([
  [
    [undefined, 'male', true],
    ['men_only', 'men_only_public'],
  ],
  [[undefined, 'male', false], ['men_only']],
  [[{}, undefined, true], []],
  [[{ audience_girls_only: false }, 'female', true], ['girls_only_public']],
  [
    [{ audience_men_only: true }, 'female', false],
    ['men_only', 'girls_only'],
  ],
  [[{ audience_men_only_public: true }, undefined, false], []],
])('offers for %j the audiences %j', (asked, offered) => {
  expect(offeredGenderAudiences(...asked)).toEqual(offered);
});
