/*
 * Posts profile and friends actions through `request`, giving those that can contradict each other
 * a shared `chooses` key.
 */
import { request } from '@/core/api';
import { FRIENDS_PATH, type FriendsAction, type ProfileAction, profilePath } from './profile';

/** Of two choices about the same thing the later one is to hold. */
const CHOICES: { [Action in ProfileAction['action']]?: string } = {
  friend: 'friendship',
  cancel: 'friendship',
  accept: 'friendship',
  decline: 'friendship',
  unfriend: 'friendship',
  follow: 'follow',
  postAlert: 'postAlert',
  block: 'block',
  unblock: 'block',
};

/**
 * 'friend' and 'cancel' share a key, so they count as one choice. Actions absent from `CHOICES`,
 * such as a report, pass undefined.
 */
export const sendProfileAction = (handle: string, body: ProfileAction): Promise<unknown> =>
  request(profilePath(handle), { method: 'POST', body, again: true, chooses: CHOICES[body.action] });

/**
 * The person's id is the key, so star and unstar of one friend belong together while different
 * friends stay independent.
 */
export const sendFriendsAction = (body: FriendsAction): Promise<unknown> =>
  request(FRIENDS_PATH, {
    method: 'POST',
    body,
    again: true,
    chooses: 'userId' in body ? body.userId : undefined,
  });
