/*
 * Holds the announcements and the roadmap in English and Arabic and hands out one section in one
 * language. Each text is a pair, and the same position is picked from every pair, so English must
 * stand first throughout. Entries go out in the order in which they are written, as nothing sorts
 * them by day.
 */
import type { ContentEntry, ContentSection } from '@/support/content';

/**
 * A tuple and not an array, so a text that lacks one of the languages does not compile.
 */
type Both = [en: string, ar: string];

interface Written {
  id: string;
  /**
   * Must be written as YYYY-MM-DD, because the time is simply appended: 2026-12-20 becomes
   * 2026-12-20T12:00:00.000Z.
   */
  day: string;
  title?: Both;
  body: Both;
  status?: Both;
}

const TEAM: Both = ['The Zemb team', 'فريق زمب'];
const AVAILABLE: Both = ['Available', 'متوفر'];
const PLANNED: Both = ['Planned', 'مخطّط له'];

/** Newest first. */
const CONTENT: Record<ContentSection, Written[]> = {
  announcements: [
    {
      id: 'stickers',
      day: '2026-12-20',
      title: ['Your picture could be a sticker', 'صورتك ممكن تصير ستكر'],
      body: [
        'Open Settings, choose “Suggest a sticker” and send us the picture that your circle keeps passing around.',
        'افتح الإعدادات واختر «اقترح ستكر» وأرسل لنا الصورة اللي تتداولونها بينكم.',
      ],
    },
    {
      id: 'welcome',
      day: '2026-12-01',
      title: ['Welcome to Zemb', 'هلا بك في زمب'],
      body: [
        'Zemb is for the few people who matter: share your day, write in private, play a round together. If anything is in your way, write to Support and a person will answer.',
        'زمب للناس اللي تهمك: شاركهم يومك، وراسلهم بخصوصية، والعب معهم جولة. إذا واجهك شي، اكتب للدعم ويرد عليك واحد منّا.',
      ],
    },
  ],
  roadmap: [
    {
      id: 'audit',
      day: '2026-12-15',
      title: ['An outside look at our encryption', 'مراجعة مستقلة للتشفير'],
      body: [
        'Your messages are locked on your phone. We want people who did not build the lock to try it.',
        'رسائلك تنقفل على جوالك. نبي ناس ما صنعوا القفل يختبرونه.',
      ],
      status: PLANNED,
    },
    {
      id: 'updates',
      day: '2026-12-10',
      title: ['Updates from inside the app', 'التحديث من داخل التطبيق'],
      body: [
        'New versions come straight from Zemb and are checked before they are installed.',
        'الإصدارات الجديدة توصلك من زمب مباشرة، وتنفحص قبل تثبيتها.',
      ],
      status: AVAILABLE,
    },
    {
      id: 'voice',
      day: '2026-12-01',
      title: ['Voice at the tables', 'الصوت على الطاولات'],
      body: ['Talk while you play in the arcade.', 'سولفوا وأنتم تلعبون في الأركيد.'],
      status: AVAILABLE,
    },
  ],
};

export function contentOf(section: ContentSection, arabic: boolean): ContentEntry[] {
  // The position within a Both, so it must change together with the order there.
  const language = arabic ? 1 : 0;
  // An entry without a title or status gets undefined for it and not an empty text. The team is
  // named as author for announcements alone; a roadmap entry has no authorName.
  return CONTENT[section].map(({ id, day, title, body, status }) => ({
    id,
    title: title?.[language],
    body: body[language],
    authorName: section === 'announcements' ? TEAM[language] : undefined,
    status: status?.[language],
    // Noon is the same day nearly everywhere.
    createdAt: `${day}T12:00:00.000Z`,
  }));
}
