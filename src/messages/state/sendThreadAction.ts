import { request } from '@/core/api';
import type { ThreadAction } from './records';

/** Of two choices about a conversation the later one is to hold. What is unsent is each time another message. */
export const sendThreadAction = (path: string, body: ThreadAction): Promise<unknown> =>
  request(path, {
    method: 'POST',
    body,
    again: true,
    chooses: body.action === 'unsend' ? undefined : body.action,
  });
