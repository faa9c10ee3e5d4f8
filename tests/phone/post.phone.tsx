/*
 * Opens posts of the demo data and acts on them: votes, comments, likes, links, photos, edits and
 * cards. The tests find a post through `demoPosts`, go to its address and work on the screen, and
 * where the screen is not proof enough they ask the server with `request`. Calls are made to fail
 * by a pattern in `device.breaksOff`, which is cleared before the app is to succeed. Two helpers
 * climb the view tree, to check what a screen reader or Android's scroller would meet.
 */
import { fireEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { Linking } from 'react-native';
import type { PostDetail } from '@/post/postDetail';
import { redirectSystemPath } from '@/routes/+native-intent';
import type { FeedPage } from '@/timeline/post';
import {
  device,
  go,
  openAs,
  press,
  pressFound,
  request,
  screen,
  see,
  server,
  settle,
  shown,
  start,
  type,
  until,
} from './phone';

/**
 * Gives one page of the feed as the signed-in person sees it, so `openAs` has to come first. The
 * search is encoded, as it goes into the address.
 */
const demoPosts = async (search = '') =>
  (await request<FeedPage>(`/api/mobile/feed?q=${encodeURIComponent(search)}`)).posts;

/**
 * Climbs to the root: one ancestor that hides its descendants is enough to put a view out of a
 * screen reader's reach.
 */
const inReach = (view: typeof screen.root | null): boolean =>
  !view || (view.props.importantForAccessibility !== 'no-hide-descendants' && inReach(view.parent));

/**
 * The nearest real view around this one, or null at the root. Components stand between views in
 * the tree; their type is a function or an object, while a real view's is a string. For a text in
 * a component in a view, the component is skipped and the view returned.
 */
const viewAround = (view: typeof screen.root | null): typeof screen.root | null =>
  !view?.parent || typeof view.parent.type === 'string' ? (view?.parent ?? null) : viewAround(view.parent);

test('a person opens a post, answers its poll, comments and makes a card of it', async () => {
  await openAs('layla_n');
  const post = (await demoPosts()).find(({ body }) => body.startsWith('Long weekend'));
  await go(`/post/${post?.id}`);
  await press('The coast · 4');
  await see('The coast · 5');
  // What others write moves no comment that is being read: Android sees to that for what lies directly in the scroller.
  const [comment] = screen.getAllByLabelText(/^Comment by/);
  // The first step leads to the view that holds the content, the second to the scroller. One more
  // view around the comment would shift this, and the position would no longer be kept.
  expect(viewAround(viewAround(comment))?.props.maintainVisibleContentPosition).toBeTruthy();
  await press(/^React or reply/);
  await see('Dismiss reactions');
  // A screen reader would go on through the post and all its comments, before it comes to the faces.
  expect(inReach(screen.getByLabelText('Reply', { includeHiddenElements: true }))).toBe(false);
  await press('Dismiss reactions');
  await type('Reply', 'I drive.');
  await press('Send');
  // A phone says a labelled row by its label alone, and the words beside it.
  expect((await see('Comment by Layla')).props.accessibilityValue.text).toContain('I drive.');
  await press('Stickers and GIFs');
  await type('Search GIFs', 'rain');
  // Fails the first search, so that the same words have to be found by trying again, without
  // typing them anew.
  device.breaksOff = /giphy/;
  fireEvent(await see('Search GIFs'), 'submitEditing');
  await see('Try again');
  device.breaksOff = undefined;
  await press('Try again');
  await press('Sad rain cloud');
  await press('Post actions');
  await press('Design card');
  await press('Story 9:16');
  await see('Share / Save PNG');
});

test('a link in a comment leads to its address, and inside the app where that is a screen of it', async () => {
  await openAs('layla_n');
  const [{ id }] = await demoPosts();
  await go(`/post/${id}`);
  // Letters outside ASCII and a fragment have to reach the system unchanged, and the space after
  // them has to end the link.
  const elsewhere = 'https://films.test/كثيب#قصة';
  const address = `${server.origin}/profile/sami_waves`;
  await type('Reply', `${elsewhere} ${address}`);
  await press('Send');
  // Stands in before the press, so that nothing really leaves the app and the address can be
  // compared.
  const leaving = jest.spyOn(Linking, 'openURL').mockResolvedValue(true);
  await press(/^https:..films/);
  expect(leaving).toHaveBeenCalledWith(elsewhere);
  await press(address);
  await see('Golden Hour Drive');
});

test('a comment finds its words and its photo again when Android has ended the app behind the picker', async () => {
  await openAs('layla_n');
  const [{ id }] = await demoPosts();
  await go(`/post/${id}`);
  await type('Reply', 'Look at this');
  device.endsBehind = true;
  await press('Add comment photo');
  await settle();
  await start(await redirectSystemPath({ path: 'zemb:///', initial: true }));
  await see('Remove comment photo');
  // The words were never sent, so they come from what was kept before the app ended, together with
  // the picked photo.
  expect((await see('Reply')).props.value).toBe('Look at this');
});

test('every kind of post opens', async () => {
  await openAs('layla_n');
  // A later post with the same three traits replaces the earlier one, which leaves one post for
  // each combination that the demo data has.
  const kinds = new Map(
    (await demoPosts()).map((post) => [`${post.kind} ${post.targetType} ${post.locationIsCheckin}`, post]),
  );
  for (const { id } of kinds.values()) {
    await go(`/post/${id}`);
    await see('Post actions');
  }
});

test.each([
  ['in a comment', 'Long weekend', /comments\/.*photo/, 'Open comment photo'],
  ['for a small circle', 'For the inner circle only', /\/photos\//, '@layla_n'],
])('a photo %s comes by itself after its own request has failed', async (_, words, address, sign) => {
  // Set before the app starts, as the timeline may already ask for the photo.
  device.breaksOff = address;
  await openAs('layla_n');
  const [post] = await demoPosts(words);
  // The sign may be a text that is hidden from screen readers or the label of a button; `shown`
  // covers the label.
  const photo = () => screen.queryAllByText(sign, { includeHiddenElements: true })[0] ?? shown(sign);
  await go(`/post/${post.id}`);
  await see('Post actions');
  expect(photo()).toBeUndefined();
  device.breaksOff = undefined;
  // Nothing is pressed after the failure: the app has to ask again on its own.
  await until(photo);
});

test('an edit begins with the words that the post has by now', async () => {
  await openAs('layla_n');
  const draft = { kind: 'post', audience: 'friends', body: 'See you at six', idempotencyKey: 'edited' };
  const { postId } = await request<{ postId: string }>('/api/mobile/posts', { method: 'POST', body: draft });
  // The app has to have seen the old words, or there would be no outdated copy for the edit to
  // begin with.
  await go(`/post/${postId}`);
  await see('Post actions');
  router.back();
  // On another device.
  await request(`/api/mobile/posts/${postId}`, { method: 'PATCH', body: { body: 'See you at nine' } });
  await go('/');
  await pressFound(() => screen.queryAllByLabelText(/^React or reply/)[0]);
  await press('Edit post');
  await until(() => screen.queryByDisplayValue('See you at nine'));
});

test('whoever has left a post by the time that a change of it fails is told', async () => {
  await openAs('layla_n');
  const post = (await demoPosts()).find(({ body }) => body.startsWith('Thoughts on moving house'));
  await go(`/post/${post?.id}`);
  await press('Post actions');
  await press('Who can see it');
  device.offline = true;
  await press('Only me');
  // The post's own screen is gone when the failure comes, so the message must not depend on it.
  router.back();
  await see(/^That didn't work\. Couldn't reach Zemb/);
});

test('of comments that are liked one right after the other each is liked, and a screen reader opens the menu', async () => {
  await openAs('layla_n');
  const [{ id }] = await demoPosts('Gerald');
  await go(`/post/${id}`);
  for (const [place, name] of ['Sami', 'Maya'].entries()) {
    const comment = await see(`Comment by ${name}`);
    // Both presses carry the same time and place and so make a double tap. The comments lie apart,
    // Sami's at 0 and Maya's at 100, and no wait comes between the two pairs, so the second like
    // starts while the first may still be on its way.
    const tap = { nativeEvent: { pageX: 10, pageY: 100 * place, timestamp: Date.now() } };
    fireEvent.press(comment, tap);
    fireEvent.press(comment, tap);
  }
  await settle();
  const { comments } = await request<PostDetail>(`/api/mobile/posts/${id}`);
  // Asked of the server, since the screen could show a like that was lost on the way.
  expect(comments.filter(({ likedByViewer }) => likedByViewer)).toHaveLength(2);
  // This press carries no time or place, like one from a screen reader, and has to open the menu
  // instead of counting towards a double tap.
  await press('Comment by Sami');
  await see('Unlike');
});
