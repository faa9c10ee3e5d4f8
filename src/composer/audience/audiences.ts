import type { IconName } from '@/design/controls/Icon';
import type { PostAudience } from '@/timeline/post';

/** The audiences that everybody is offered, the widest first. */
export const POST_AUDIENCES: readonly PostAudience[] = ['everyone', 'friends', 'inner_circle', 'lock'];

export const AUDIENCE_PRESENTATION: Record<PostAudience, readonly [en: string, ar: string, icon: IconName]> =
  {
    everyone: ['Everyone', 'الجميع', 'earth'],
    friends: ['Friends', 'الأصدقاء', 'person'],
    inner_circle: ['Inner circle', 'الدائرة المقرّبة', 'star'],
    lock: ['Only me', 'أنا بس', 'lock-closed'],
    primes: ['Zemb Primes', 'زمب برايمز', 'ribbon'],
    men_only: ['Men only · Friends', 'للرجال فقط · الأصدقاء', 'male'],
    men_only_public: ['Men only · Public', 'للرجال فقط · عام', 'male'],
    girls_only: ['Girls only · Friends', 'للبنات فقط · الأصدقاء', 'female'],
    girls_only_public: ['Girls only · Public', 'للبنات فقط · عام', 'female'],
  };

const GENDER_AUDIENCES = [
  { audience: 'men_only', flag: 'audience_men_only', gender: 'male', isPublic: false },
  { audience: 'men_only_public', flag: 'audience_men_only_public', gender: 'male', isPublic: true },
  { audience: 'girls_only', flag: 'audience_girls_only', gender: 'female', isPublic: false },
  { audience: 'girls_only_public', flag: 'audience_girls_only_public', gender: 'female', isPublic: true },
] as const;

const GENDER_COLORS = { male: '#3B82F6', female: '#EC4899' };

/** How an audience of one gender is marked; nothing for the others. */
export function genderMark(audience: PostAudience): { color: string; isPublic: boolean } | undefined {
  const found = GENDER_AUDIENCES.find((each) => each.audience === audience);
  return found && { color: GENDER_COLORS[found.gender], isPublic: found.isPublic };
}

/** The server's switch decides where there is one, else the account's own gender. */
export function offeredGenderAudiences(
  features: Record<string, boolean> | undefined,
  gender: string | null | undefined,
  withPublic: boolean,
): PostAudience[] {
  return GENDER_AUDIENCES.filter(
    (each) => (features?.[each.flag] ?? each.gender === gender) && (withPublic || !each.isPublic),
  ).map(({ audience }) => audience);
}

/** The widest audience that holds nobody whom one of the two leaves out. */
export function narrowerOf(one: PostAudience, other: PostAudience): PostAudience {
  const [first, second] = [one, other].map((audience) => POST_AUDIENCES.indexOf(audience));
  if (one === other) return one;
  return first < 0 || second < 0 ? 'lock' : POST_AUDIENCES[Math.max(first, second)];
}

/** The choice itself where it is offered, or else the widest audience that holds nobody whom it leaves out. */
export function nearestOffered(chosen: PostAudience, offered: readonly PostAudience[]): PostAudience {
  const amongFriends = chosen.replace(/_public$/, '') as PostAudience;
  return [chosen, amongFriends].find((audience) => offered.includes(audience)) ?? 'lock';
}
