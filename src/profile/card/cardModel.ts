/*
 * Derives the card's buttons and wording from a preview. The functions keep no state and take
 * `copy` as an argument, so they can be called outside a component.
 */
import { dotted } from '@/core/dotted';
import { MONTHS } from '@/core/time/age';
import { wallClock } from '@/core/time/dates';
import type { CopyChooser } from '@/design/copy';
import { counted } from '@/design/sentence';
import { canFollow, friendshipStep } from '../friendship';
import type { ProfilePreview, RelationshipAction } from '../profile';

export type CardButton = RelationshipAction | 'visit' | 'message';

/**
 * The first match wins. A stranger who takes no requests but can be followed gives ['follow']; one
 * who cannot be followed either gives ['visit'], so the row is never empty. Admins get 'visit' in
 * addition.
 */
export function buttonsOf(preview: ProfilePreview): CardButton[] {
  if (preview.isBroadcast || preview.isOwn || preview.mourned) return ['visit'];
  if (preview.friendStatus === 'friends') return ['visit', 'message'];
  const step = friendshipStep(preview);
  const buttons: CardButton[] = step ? [step] : [];
  if (canFollow(preview)) buttons.push('follow');
  return preview.viewerIsAdmin || buttons.length === 0 ? [...buttons, 'visit'] : buttons;
}

type Copy = CopyChooser['copy'];

/**
 * A suspended account shows this notice in place of all figures. Missing counts read as zero.
 */
export function statsLine(preview: ProfilePreview, copy: Copy): string {
  if (preview.accountUnavailable) return copy('Account suspended', 'الحساب موقوف');
  const { postCount = 0, followers = 0 } = preview;
  return dotted(
    preview.accountAge,
    copy(
      postCount === 1 ? '{n} post' : '{n} posts',
      counted(postCount, '{n} زمبة', 'زمبتين', '{n} زمبات', '{n} زمبة'),
      { n: postCount },
    ),
    preview.followEnabled &&
      copy(
        followers === 1 ? '{n} follower' : '{n} followers',
        counted(followers, '{n} متابع', '{n} متابعين', '{n} متابعين', '{n} متابع'),
        { n: followers },
      ),
  );
}

export const friendsInCommon = (count: number, copy: Copy): string =>
  copy('{n} friend{s} in common', '{n} من الأصدقاء المشتركين', { n: count, s: count === 1 ? '' : 's' });

/**
 * The UTC getters belong with `wallClock`: local getters would apply the phone's offset to its
 * result.
 */
function dayOf(time: string): string {
  const date = new Date(wallClock(Date.parse(time)));
  return `${String(date.getUTCDate()).padStart(2, '0')}-${MONTHS[date.getUTCMonth()]}-${date.getUTCFullYear()}`;
}

export const friendshipDates = ({
  startedAt,
  endedAt,
}: NonNullable<ProfilePreview['friendshipHistory']>): string =>
  endedAt ? `${dayOf(startedAt)} – ${dayOf(endedAt)}` : dayOf(startedAt);
