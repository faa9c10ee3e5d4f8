/*
 * Checks the Arabic wording of notifications in two ways. The first test sweeps over the known
 * types, reactions and kinds of post in both genders, looking only for what no Arabic text should
 * contain; the second compares whole lines, title and body joined, for cases where grammar or
 * direction matters.
 */
import { expect, test } from 'vitest';
import type { NotificationItem } from '@/inbox/notification';
import { NOTIFICATION_PHRASES, REACTION_VERBS } from '@/inbox/phrases';
import { wordsOf } from './words';

/**
 * Fields left out stay undefined despite the cast, so the defaults of the wording are tested too.
 * The name is Arabic because a Latin one would fail the sweep.
 */
const item = (fields: Partial<NotificationItem>) =>
  ({ type: 'reaction', actorName: 'مها', ...fields }) as NotificationItem;

test('whatever rings says all of it in the language of its reader', () => {
  const kinds = [...Object.keys(NOTIFICATION_PHRASES), 'table_nudge'].map((type) => ({ type }));
  const reactions = [...Object.keys(REACTION_VERBS), 'sheep', 'new'].map((content) => ({ content }));
  const posts = ['photo', 'voice_note', 'sleep_end', 'sleep_start', 'post'].map((postKind) => ({ postKind }));
  const targets = ['track', 'movie', 'episode', 'game'].map((postTargetType) => ({ postTargetType }));
  for (const fields of [...kinds, ...reactions, ...posts, ...targets]) {
    for (const actorGender of ['female', 'male']) {
      const { title, body } = wordsOf(item({ ...fields, actorGender }), true);
      // A Latin letter betrays a phrase that stayed English, a brace a placeholder that was never
      // filled.
      expect(`${title} ${body}`, JSON.stringify(fields)).toMatch(/^[^A-Za-z{}]+$/);
      expect(body.length).toBeGreaterThan(3);
    }
  }
});

test.each<[Partial<NotificationItem>, string]>([
  [{ content: 'heart', actorGender: 'female', postKind: 'photo' }, 'مها: حبّت صورتك'],
  [
    { content: 'heart', postKind: 'post', otherCount: 3, secondActorName: 'سامي' },
    'مها وسامي وشخصين: تفاعلوا مع ثوتك',
  ],
  [{ content: 'laugh', postTargetType: 'movie', targetTitle: 'Tides' }, 'مها: ضحك على \u2068Tides\u2069'],
  [{ type: 'comment', content: 'وين؟' }, 'مها: علّق: وين؟'],
  [{ type: 'profile_visit', visitCount: 12 }, 'مها: زار ملفك 12 مرة'],
])('%j reads: %s', (fields, line) => {
  const { title, body } = wordsOf(item(fields), true);
  expect(`${title}: ${body}`).toBe(line);
});
