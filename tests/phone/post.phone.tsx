import type { FeedPage } from '@/timeline/post';
import { go, openAs, press, request, see, type } from './phone';

const demoPosts = async () => (await request<FeedPage>('/api/mobile/feed')).posts;

test('a person opens a post, answers its poll, comments and makes a card of it', async () => {
  await openAs('layla_n');
  const post = (await demoPosts()).find(({ body }) => body.startsWith('Long weekend'));
  await go(`/post/${post?.id}`);
  await press('The coast · 4');
  await see('The coast · 5');
  await type('Reply', 'I drive.');
  await press('Send');
  // A phone says a labelled row by its label alone, and the words beside it.
  expect((await see('Comment by Layla')).props.accessibilityValue.text).toContain('I drive.');
  await press('Post actions');
  await press('Design card');
  await press('Story 9:16');
  await see('Share / Save PNG');
});

test('every kind of post opens', async () => {
  await openAs('layla_n');
  const kinds = new Map(
    (await demoPosts()).map((post) => [`${post.kind} ${post.targetType} ${post.locationIsCheckin}`, post]),
  );
  for (const { id } of kinds.values()) {
    await go(`/post/${id}`);
    await see('Post actions');
  }
});
