import { request } from '@/core/api';
import { type ProfileAction, profilePath } from './profile';

export const sendProfileAction = (
  handle: string,
  body: ProfileAction,
  headers?: Record<string, string>,
): Promise<unknown> => request(profilePath(handle), { method: 'POST', body, headers, again: true });
