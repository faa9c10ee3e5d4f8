/*
 * Holds the pages of the built-in publication, which puts this same list on both its iOS and its
 * Android surface. Each page is a stack of blocks, shown texts come in English with an Arabic
 * twin, and two kinds of block lead elsewhere in the app by a link. When a form is sent, the
 * design routes find the page by its slug, the form by its id and each answer by its field's key.
 * A page with requiresFeature takes answers only from viewers who have that feature.
 */
import type { RemotePage } from '@/design/publication/pages';

/**
 * Slugs must differ from each other, and so must form ids within a page, because lookups take the
 * first match. Slug, form id, field keys and option values are also what pageAnswer rows store, so
 * renaming one leaves earlier answers under the old name; labels can change freely. An option's
 * value is sent and its label is told: "elsewhere" reaches the support as "Where in the app?:
 * Somewhere else". In the idea form `story` may stay empty, as it alone is not required.
 */
export const pages: RemotePage[] = [
  {
    slug: 'house-rules',
    title: 'House rules',
    titleAr: 'قواعد البيت',
    showInSettings: true,
    blocks: [
      { type: 'heading', text: 'A place for friends', textAr: 'مكان للأصدقاء' },
      {
        type: 'text',
        text: 'Zemb is for people who know each other. Write as you would talk at one table: kindly, and for the people who are there.',
        textAr: 'زمب للناس اللي يعرفون بعض. اكتب مثل ما تسولف على سفرة وحدة: بلطف، وللي موجودين.',
      },
      {
        type: 'card',
        title: 'What your friends tell you stays here',
        titleAr: 'كلام أصحابك يبقى هنا',
        text: 'Ask before you pass on a picture or a text that was meant for a small circle.',
        textAr: 'استأذن قبل ما تنقل صورة أو كلام كان لدائرة صغيرة.',
      },
      { type: 'divider' },
      {
        type: 'link_row',
        title: 'Your privacy settings',
        titleAr: 'إعدادات الخصوصية',
        symbol: 'hand.raised.fill',
        link: '/settings/privacy',
      },
      { type: 'button', label: 'Talk to us', labelAr: 'كلّمنا', link: '/support' },
    ],
  },
  {
    slug: 'your-ideas',
    title: 'Your ideas',
    titleAr: 'أفكارك',
    showInSettings: true,
    blocks: [
      {
        type: 'text',
        text: 'What should Zemb learn next? We read every idea.',
        textAr: 'وش تبي زمب يتعلّم بعد؟ نقرأ كل فكرة.',
      },
      {
        type: 'form',
        id: 'idea',
        submitLabel: 'Send idea',
        submitLabelAr: 'أرسل الفكرة',
        doneMessage: 'Thank you. Your idea is with us.',
        doneMessageAr: 'شكرًا لك، وصلتنا فكرتك.',
        fields: [
          { key: 'title', label: 'In one line', labelAr: 'بسطر واحد', kind: 'text', required: true },
          { key: 'story', label: 'Tell us more', labelAr: 'احكِ لنا أكثر', kind: 'long' },
          {
            key: 'where',
            label: 'Where in the app?',
            labelAr: 'في أي مكان من التطبيق؟',
            kind: 'choice',
            required: true,
            options: [
              { value: 'timeline', label: 'Timeline', labelAr: 'التايم لاين' },
              { value: 'messages', label: 'Messages', labelAr: 'الرسائل' },
              { value: 'arcade', label: 'Arcade', labelAr: 'الأركيد' },
              { value: 'elsewhere', label: 'Somewhere else', labelAr: 'مكان ثاني' },
            ],
          },
        ],
      },
    ],
  },
  {
    slug: 'game-night',
    title: 'Game night',
    titleAr: 'ليلة الألعاب',
    showInSettings: true,
    requiresFeature: 'game_night',
    blocks: [
      {
        type: 'text',
        text: 'Once a month a few of us play together. Tell us which evening suits you.',
        textAr: 'مرة بالشهر نجتمع ونلعب. قل لنا أي ليلة تناسبك.',
      },
      {
        type: 'form',
        id: 'evening',
        submitLabel: 'Count me in',
        submitLabelAr: 'أنا معكم',
        doneMessage: 'See you there.',
        doneMessageAr: 'نشوفك هناك.',
        fields: [
          {
            key: 'day',
            label: 'Evening',
            labelAr: 'الليلة',
            kind: 'choice',
            required: true,
            options: [
              { value: 'thursday', label: 'Thursday', labelAr: 'الخميس' },
              { value: 'friday', label: 'Friday', labelAr: 'الجمعة' },
            ],
          },
        ],
      },
    ],
  },
];
