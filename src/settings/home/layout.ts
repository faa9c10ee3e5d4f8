/*
 * Holds the fixed data behind the settings home: the glyph for each symbol that a layout may name,
 * and the layout that stands when none has been published. The home looks up a row's `icon` in the
 * map and follows its `go` or `do`. The map knows more symbols than the default layout uses,
 * because a published layout may name others.
 */
import type { IconName } from '@/design/controls/Icon';
import type { SettingsHomeLayout, SettingsHomeRow } from '@/design/publication/settingsLayout';

/** From the symbols that a publication names to the glyphs of the icon font. */
export const SETTINGS_ICONS: ReadonlyMap<string, IconName> = new Map([
  ['person.fill', 'person'],
  ['key.fill', 'key'],
  ['hand.raised.fill', 'hand-left'],
  ['sparkles', 'sparkles'],
  ['paintbrush.fill', 'color-palette'],
  ['bell.badge.fill', 'notifications'],
  ['film.stack.fill', 'film'],
  ['face.smiling.inverse', 'happy'],
  ['externaldrive.fill', 'download'],
  ['map.fill', 'map'],
  ['megaphone.fill', 'megaphone'],
  ['lifepreserver.fill', 'help-buoy'],
  ['exclamationmark.bubble.fill', 'chatbox-ellipses'],
  ['info.circle.fill', 'information-circle'],
  ['person.3.fill', 'people'],
]);

/**
 * Keeps the table below to one line for most rows. The English title comes before the Arabic one;
 * both are plain strings, so the compiler would not notice if they were swapped. `way` is spread
 * in last and gives the row its path or its deed.
 */
const row = (
  icon: string,
  en: string,
  ar: string,
  way: Pick<SettingsHomeRow, 'go' | 'do'>,
): SettingsHomeRow => ({
  icon,
  title: { en, ar },
  ...way,
});

/**
 * The home draws the groups in this order when `settingsHomeLayout()` gives nothing. A `section`
 * may come twice, as "account" and "preferences" do here, so it cannot serve as a key for a group.
 * The cache row has neither title nor icon because the home supplies both for `clearCache`. An
 * `icon` has to be a key of the map above, or its row is left without a glyph. A new `do` needs a
 * branch in the home's `action`, or pressing its row does nothing.
 */
export const DEFAULT_SETTINGS_HOME_LAYOUT: SettingsHomeLayout = {
  groups: [
    {
      section: 'account',
      title: { en: 'Account', ar: 'الحساب' },
      rows: [
        row('person.fill', 'Profile', 'الملف الشخصي', { go: '/settings/profile' }),
        row('key.fill', 'Email and password', 'البريد وكلمة المرور', { go: '/settings/account' }),
        row('hand.raised.fill', 'Privacy and location', 'الخصوصية والموقع', { go: '/settings/privacy' }),
      ],
    },
    {
      section: 'preferences',
      title: { en: 'App', ar: 'التطبيق' },
      rows: [
        row('paintbrush.fill', 'Appearance and language', 'المظهر واللغة', { go: '/settings/appearance' }),
        row('bell.badge.fill', 'Notifications and sounds', 'التنبيهات والأصوات', {
          go: '/settings/notifications',
        }),
      ],
    },
    {
      section: 'preferences',
      title: { en: 'Watching and content', ar: 'المشاهدة والمحتوى' },
      rows: [
        row('film.stack.fill', 'Taste and downloads', 'الذوق والتنزيلات', { go: '/settings/preferences' }),
        row('face.smiling.inverse', 'Stickers', 'الستيكرز', { go: '/settings/stickers' }),
      ],
    },
    {
      section: 'account',
      title: { en: 'Data and storage', ar: 'البيانات والتخزين' },
      rows: [
        row('externaldrive.fill', 'Your data', 'بياناتك', { go: '/settings/data' }),
        { do: 'clearCache' },
      ],
    },
    {
      section: 'information',
      title: { en: 'Help', ar: 'المساعدة' },
      rows: [
        row('map.fill', 'Take the tour again', 'أعد الجولة', { do: 'tour' }),
        row('megaphone.fill', 'Announcements', 'الإعلانات', { go: '/settings/announcements' }),
        row('lifepreserver.fill', 'Contact support', 'تواصل مع الدعم', { go: '/support' }),
        row('exclamationmark.bubble.fill', 'Report an issue', 'الإبلاغ عن مشكلة', { do: 'report' }),
        row('person.3.fill', 'Join the Zemb team', 'انضم لفريق زمب', { go: '/settings/team' }),
        row('face.smiling.inverse', 'Suggest a sticker', 'اقترح ستكر', { go: '/settings/sticker-ideas' }),
        row('info.circle.fill', 'About Zemb', 'عن زمب', { go: '/settings/about' }),
      ],
    },
  ],
};
