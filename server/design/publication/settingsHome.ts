/*
 * Describes the settings home screen as titled groups of rows, which the built-in publication
 * places on both its phone surfaces under 'settings-home'. A row either leads to an address with
 * `go` or names an action with `do`. The rows with an address are built by one helper, while the
 * three actions are written out, and clearing the cache brings neither title nor icon of its own.
 */
import type { ScreenLayouts } from '@/design/publication/settingsLayout';

/**
 * Without NonNullable the next line could not look up `groups` on a layout that may be absent.
 */
type Layout = NonNullable<ScreenLayouts['settings-home']>;
type Row = Layout['groups'][number]['rows'][number];

/**
 * All four parameters are plain strings, so the compiler does not notice English and Arabic in the
 * wrong order.
 */
const go = (icon: string, en: string, ar: string, path: string): Row => ({
  title: { en, ar },
  icon,
  go: path,
});

/**
 * A section is not a unique key: 'account' and 'preferences' each head two groups, told apart by
 * their titles.
 */
export const settingsHome: Layout = {
  groups: [
    {
      section: 'identity',
      title: { en: 'Arcade', ar: 'الأركيد' },
      rows: [go('sparkles', 'Play a game', 'العب لعبة', '/arcade')],
    },
    {
      section: 'account',
      title: { en: 'Account', ar: 'الحساب' },
      rows: [
        go('person.fill', 'Profile', 'الملف الشخصي', '/settings/profile'),
        go('key.fill', 'Email and password', 'البريد وكلمة المرور', '/settings/account'),
        go('hand.raised.fill', 'Privacy and location', 'الخصوصية والموقع', '/settings/privacy'),
      ],
    },
    {
      section: 'preferences',
      title: { en: 'App', ar: 'التطبيق' },
      rows: [
        go('paintbrush.fill', 'Appearance and language', 'المظهر واللغة', '/settings/appearance'),
        go('bell.badge.fill', 'Notifications and sounds', 'التنبيهات والأصوات', '/settings/notifications'),
      ],
    },
    {
      section: 'preferences',
      title: { en: 'Watching and content', ar: 'المشاهدة والمحتوى' },
      rows: [
        go('film.stack.fill', 'Taste and downloads', 'الذوق والتنزيلات', '/settings/preferences'),
        go('face.smiling.inverse', 'Stickers', 'الستيكرز', '/settings/stickers'),
      ],
    },
    {
      section: 'account',
      title: { en: 'Data and storage', ar: 'البيانات والتخزين' },
      rows: [go('externaldrive.fill', 'Your data', 'بياناتك', '/settings/data'), { do: 'clearCache' }],
    },
    {
      section: 'information',
      title: { en: 'Help', ar: 'المساعدة' },
      rows: [
        { title: { en: 'Take the tour again', ar: 'أعد الجولة' }, icon: 'map.fill', do: 'tour' },
        go('megaphone.fill', 'Announcements', 'الإعلانات', '/settings/announcements'),
        go('lifepreserver.fill', 'Contact support', 'تواصل مع الدعم', '/support'),
        {
          title: { en: 'Report an issue', ar: 'الإبلاغ عن مشكلة' },
          icon: 'exclamationmark.bubble.fill',
          do: 'report',
        },
        go('person.3.fill', 'Join the Zemb team', 'انضم لفريق زمب', '/settings/team'),
        go('face.smiling.inverse', 'Suggest a sticker', 'اقترح ستكر', '/settings/sticker-ideas'),
        go('info.circle.fill', 'About Zemb', 'عن زمب', '/settings/about'),
      ],
    },
  ],
};
