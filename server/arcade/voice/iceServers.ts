import { createHmac } from 'node:crypto';
import type { IceServer } from '@/platform/voice/signals';
import { clock, DAY, SECOND } from '../../base/clock';

/** What helps two phones in different networks to reach each other. Addresses are separated by commas. */
export interface IceSettings {
  stunUrls?: string;
  turnUrls?: string;
  /** Shared with the TURN server. It never leaves this one: players get a password made from it, good for a day. */
  turnSecret?: string;
}

const listed = (urls = '') => urls.split(/[\s,]+/).filter(Boolean);

export function iceServersFor(
  userId: string,
  { stunUrls, turnUrls, turnSecret }: IceSettings = {},
): IceServer[] {
  const servers: IceServer[] = [{ urls: listed(stunUrls) }];
  if (turnSecret) {
    const username = `${Math.floor((clock.now() + DAY) / SECOND)}:${userId}`;
    const credential = createHmac('sha1', turnSecret).update(username).digest('base64');
    servers.push({ urls: listed(turnUrls), username, credential });
  }
  return servers.filter(({ urls }) => urls.length > 0);
}
