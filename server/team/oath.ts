/*
 * Holds the oath in English and Arabic, which `stateOf` hands out with an accepted application.
 * Both texts make the same promise, so a change to one needs the other.
 */
import type { Oath } from '@/support/team/application';

export const OATH: Oath = {
  titleEn: 'The volunteer’s oath',
  titleAr: 'قسم المتطوّع',
  bodyEn:
    'I will keep to myself whatever I learn about members through this work. I will look only at what my task needs, use nothing of it for my own ends, and treat everybody fairly and kindly. This holds after I leave the team, too.',
  bodyAr:
    'أقسم أن أحفظ سرّ كل ما أعرفه عن الأعضاء بحكم هذا العمل، وألّا أطّلع إلا على ما تحتاجه مهمتي، وألّا أستعمل شيئًا منه لمصلحتي، وأن أعامل الجميع بعدل ولطف. ويبقى هذا العهد بعد خروجي من الفريق.',
};
