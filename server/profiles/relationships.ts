/*
 * Carries out what a viewer does to their tie with another person: asking, answering, following,
 * parting and blocking. changeRelationship turns down what the profile rules out, then picks the
 * step for the action from STEPS. The steps decide from the standing already read into person
 * (friendStatus, isFollowed, theirRequest, myRequest) and do not read it again, so a stale person
 * leads to wrong rows. Where what is asked for already holds, they tend to return quietly, so that
 * a resend does no harm; a broken rule is thrown as a Refusal.
 */
import { randomInt } from 'node:crypto';
import { inWesternDigits } from '@/core/digits';
import type { RelationshipAction } from '@/profile/profile';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { notFound, Refusal } from '../base/refusal';
import { anyOf, sql } from '../base/sql';
import { newId } from '../base/store';
import { isSameSecret, type Viewer } from '../base/viewer';
import { signalNews } from '../notifications/news';
import { notify, withdraw } from '../notifications/notify';
import { befriend, unblock } from '../people/friends';
import { shutOut, unfriend } from '../people/parting';
import { postStatements } from '../timeline/posts';
import type { Person } from './person';

/** Without the letters and digits that look alike. */
const CODE_LETTERS = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789';

/**
 * randomInt leaves out its upper bound, so the index runs from 0 to 30 over the 31 letters. Two
 * groups of four give the form ZEMB-7KQM-X2PA.
 */
export function newFriendCode(): string {
  const group = () => Array.from({ length: 4 }, () => CODE_LETTERS[randomInt(CODE_LETTERS.length)]).join('');
  return `ZEMB-${group()}-${group()}`;
}

/** However it was typed or copied: with other dashes, with Arabic digits, or with marks around it that nobody sees. */
const bare = (code: string) =>
  inWesternDigits(code)
    .toUpperCase()
    .replace(/[^\p{L}\p{N}]/gu, '');

export interface Step {
  house: House;
  viewer: Viewer;
  person: Person;
  /**
   * The request that the app believes it is answering. Null or left out, it means whichever one
   * stands.
   */
  requestId?: string | null;
  friendCode?: string;
  /**
   * Read by follow alone: the state that is wanted. Left out, it turns the present state round.
   */
  value?: boolean;
}

/**
 * Checks nothing itself: friend looks at standing, settings and code before it comes here. The
 * notification carries the request's id, and accept and dropRequest find it again by that id.
 */
export async function sendRequest(
  house: House,
  fromId: string,
  toId: string,
  at = clock.date(),
): Promise<void> {
  const id = newId();
  await house.store.run(
    sql`INSERT INTO friendRequest (id, fromId, toId, createdAt) VALUES (${id}, ${fromId}, ${toId}, ${at})`,
  );
  await notify(house, { type: 'friend_request', actorId: fromId, to: toId, about: id, at });
}

async function friend(step: Step) {
  const { house, viewer, person, friendCode = '' } = step;
  // Two who ask each other need not answer.
  if (person.friendStatus === 'pending_in') return accept({ ...step, requestId: undefined });
  // With any other standing, such as 'friends', asking again changes nothing.
  if (person.friendStatus !== 'none') return;
  if (!person.takesRequests) throw new Refusal(422, 'This person does not take friend requests.');
  // Both codes go through bare, so "zemb 7kqm x2pa" and "ZEMB-7KQM-X2PA" are both compared as
  // ZEMB7KQMX2PA. A code left out becomes an empty string, which fails here and gets the message
  // that asks for one.
  if (person.friendCode && !isSameSecret(bare(friendCode), bare(person.friendCode))) {
    throw new Refusal(
      422,
      friendCode ? 'That friend code is not right.' : 'This person asks for a friend code.',
    );
  }
  await sendRequest(house, viewer.id, person.id);
}

/** Removes the request that an answer means, and gives its id. The app drops its row when it is told 400. */
async function takeRequest({ house, requestId }: Step, standing: string | null): Promise<string> {
  // An answer from an old screen may name a request that has since been replaced; it must not
  // settle the newer one.
  if (!standing || (requestId && requestId !== standing)) {
    throw new Refusal(400, 'This friend request is no longer there.');
  }
  await house.store.run(sql`DELETE FROM friendRequest WHERE id = ${standing}`);
  return standing;
}

async function accept(step: Step) {
  const { house, viewer, person } = step;
  // Sent again after a lost answer.
  if (person.friendStatus === 'friends') return;
  const { store } = house;
  // Comes before befriend, so that an outdated answer throws before any friendship is made.
  const requestId = await takeRequest(step, person.theirRequest);
  await befriend(store, viewer.id, person.id);
  // The viewer's own notice of the request is rewritten, not removed, and counts as read because
  // they have just answered it.
  await store.run(sql`UPDATE notification SET type = 'friend_accept', read = 1
    WHERE actorId = ${person.id} AND type = 'friend_request' AND subject = ${requestId}`);
  signalNews(house, 'inbox', [viewer.id]);
  await notify(house, { type: 'friend_accept', actorId: viewer.id, to: person.id });
  // Friends who made up again are no news.
  const pair = anyOf([viewer.id, person.id]);
  // The pair stands on both sides, so it does not matter which of the two ended the earlier
  // friendship.
  if (await store.get(sql`SELECT 1 FROM pastFriendship WHERE endedById IN ${pair} AND friendId IN ${pair}`))
    return;
  await store.batch(
    postStatements({ authorId: viewer.id, kind: 'friendship_started', details: { friendId: person.id } }),
  );
}

/**
 * Serves decline and cancel, which differ in who sent the request and which id stands. takeRequest
 * runs while the arguments are built, so its 400 comes before anything is withdrawn.
 */
async function dropRequest(step: Step, actorId: string, standing: string | null) {
  // The same: whoever wants no request any more has none.
  if (step.person.friendStatus === 'none') return;
  await withdraw(step.house, {
    type: 'friend_request',
    actorId,
    about: await takeRequest(step, standing),
  });
}

async function follow({ house, viewer, person, value }: Step) {
  const { store } = house;
  const isFollowed = person.isFollowed === 1;
  if (value === isFollowed) return;
  // One deed for both directions, so that unfollowing withdraws just what following announced.
  const deed = { type: 'follow', actorId: viewer.id, to: person.id } as const;
  if (isFollowed) {
    await store.run(sql`DELETE FROM follow WHERE userId = ${viewer.id} AND followedId = ${person.id}`);
    return withdraw(house, deed);
  }
  // Checked only on the way in: whoever already follows can still leave a person who takes no more
  // followers.
  if (!person.takesFollowers) throw new Refusal(422, 'This person cannot be followed.');
  await store.run(
    sql`INSERT INTO follow (userId, followedId, since) VALUES (${viewer.id}, ${person.id}, ${clock.date()})`,
  );
  await notify(house, deed);
}

const STEPS: Record<RelationshipAction, (step: Step) => Promise<void>> = {
  friend,
  accept,
  follow,
  // In decline the other person sent the request, so they are the actor whose notice goes; in
  // cancel it is the viewer.
  decline: (step) => dropRequest(step, step.person.id, step.person.theirRequest),
  cancel: (step) => dropRequest(step, step.viewer.id, step.person.myRequest),
  unfriend: ({ house, viewer, person }) => unfriend(house, viewer.id, person.id),
  block: ({ house, viewer, person }) => shutOut(house, viewer.id, person.id),
  unblock: ({ house, viewer, person }) => unblock(house.store, viewer.id, person.id),
};

/** Ways towards somebody; the ways apart stay open whatever became of them. */
const APPROACHES: RelationshipAction[] = ['friend', 'follow'];

/** Call it in the transaction in which the person was read. */
export function changeRelationship(action: RelationshipAction, step: Step): Promise<void> {
  const { isOwn, isWithheld } = step.person;
  if (isOwn) throw new Refusal(422, 'This is your own profile.');
  if (isWithheld && APPROACHES.includes(action)) throw notFound('This profile is not available.');
  return STEPS[action](step);
}
