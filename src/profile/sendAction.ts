import { request } from '@/core/api';
import { type ProfileAction, profilePath } from './profile';

export const sendProfileAction = (handle: string, body: ProfileAction): Promise<unknown> =>
  request(profilePath(handle), {
    method: 'POST',
    body,
    again: true,
    chooses: /block$/.test(body.action) ? 'block' : undefined,
  });
