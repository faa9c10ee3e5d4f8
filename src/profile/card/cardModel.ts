import { dotted } from '@/core/dotted';
import { friendshipStep } from '../friendship';
import type { ProfilePreview, RelationshipAction } from '../profile';

export type CardButton = RelationshipAction | 'visit' | 'message';

export function buttonsOf(preview: ProfilePreview): CardButton[] {
  if (preview.isBroadcast || preview.isOwn) return ['visit'];
  if (preview.friendStatus === 'friends') return ['visit', 'message'];
  const step = friendshipStep(preview);
  const buttons: CardButton[] = step ? [step] : [];
  if (preview.followEnabled) buttons.push('follow');
  return preview.viewerIsAdmin || buttons.length === 0 ? [...buttons, 'visit'] : buttons;
}

type Copy = (en: string, ar: string) => string;

export function statsLine(preview: ProfilePreview, copy: Copy): string {
  if (preview.accountUnavailable) return copy('Account suspended', 'الحساب موقوف');
  const { postCount = 0, followers = 0 } = preview;
  const posts = postCount === 1 ? copy('{n} post', '{n} زمبة') : copy('{n} posts', '{n} زمبات');
  const following = followers === 1 ? copy('{n} follower', '{n} متابع') : copy('{n} followers', '{n} متابع');
  return dotted(
    preview.accountAge,
    posts.replace('{n}', String(postCount)),
    preview.followEnabled && following.replace('{n}', String(followers)),
  );
}

export const friendsInCommon = (count: number, copy: Copy): string =>
  copy('{n} friend{s} in common', '{n} من الأصدقاء المشتركين')
    .replace('{n}', String(count))
    .replace('{s}', count === 1 ? '' : 's');

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

function dayOf(time: string): string {
  const date = new Date(time);
  return `${String(date.getDate()).padStart(2, '0')}-${MONTHS[date.getMonth()]}-${date.getFullYear()}`;
}

export const friendshipDates = ({
  startedAt,
  endedAt,
}: NonNullable<ProfilePreview['friendshipHistory']>): string =>
  endedAt ? `${dayOf(startedAt)} – ${dayOf(endedAt)}` : dayOf(startedAt);
